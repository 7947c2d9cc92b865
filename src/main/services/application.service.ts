import { timing } from '@shared/models';
import { app } from 'electron';
import { isOwnSwitch } from '../helpers/process-helper';
import { within } from '../helpers/time';
import { removeWorkFolders } from '../helpers/work-folder';
import { type AppConfigurationService } from './settings/app-configuration.service';
import { type InitialFileSetupService } from './device-resources/initial-file-setup.service';
import { type LoggingService } from './logging/logging.service';
import { followSessionEnd } from './platform/session-end';
import { type SystemStartupManagerService } from './platform/system-startup-manager.service';

/** The rest starts without a first page that takes longer to ask for its files. */
const FIRST_PAGE_WAIT_MS = 700;

/** Devices attach without the package configuration; it takes effect when it comes. */
const CONFIGURATION_WAIT_MS = 1_000;

/** The rest starts without a device SDK that takes longer; its devices still come when it is ready. */
const DEVICES_WAIT_MS = 10_000;

/** A camera that doesn't answer leaves the other devices time to be put away. */
const CAMERAS_WAIT_MS = 3_000;

/** What still runs after this time is left to the system. */
const QUIT_WAIT_MS = 4_000;

const source = 'ApplicationService';

/** Starts the other services in their order, and ends those that must not be cut off. */
export class ApplicationService {
  private quitting: 'no' | 'stopping' | 'stopped' = 'no';
  private startsAnew = false;

  constructor(
    private readonly logging: Pick<LoggingService, 'info' | 'warn' | 'error'>,
    private readonly appConfiguration: Pick<AppConfigurationService, 'initialize' | 'appDataFolder'>,
    private readonly windowEvents: { subscribe(): void },
    private readonly windows: { readonly isOpenAtStart: boolean; init(): Promise<void>; quit(): void },
    private readonly pages: { readonly firstPageStarts: Promise<void> },
    private readonly packageConfiguration: { forgetFormerOrganisation(): void; initialize(): Promise<void> },
    private readonly startAtLogin: Pick<SystemStartupManagerService, 'setAutoStartDependentOnManaged'>,
    private readonly initialFiles: Pick<InitialFileSetupService, 'copyInitialManifestFiles'>,
    private readonly devices: { subscribe(): Promise<void>; dispose(): Promise<void> },
    private readonly cameras: { startDetection(): Promise<void> },
    private readonly cameraGuard: { readonly hasToPutBack: boolean; putBack(): Promise<unknown> },
    private readonly softphones: { start(): void; stop(): Promise<void> },
    private readonly updates: {
      checkCloudForUpdate(noticeOfApplication: boolean): Promise<void>;
      stop(): void;
    },
    private readonly appState: { readonly deviceUpdateIsInProgress: { readonly value: boolean } },
    private readonly diagnostics: { readonly isCollecting: boolean; stop(): Promise<void> },
  ) {}

  /** A step that fails is logged, and the later ones go on. */
  async start(): Promise<void> {
    await this.step('follow the end of the session', () => this.followSessionEnd());
    void this.step('open the first windows', () => this.windows.init());
    // The page's process starts meanwhile. Up to the answers nothing may wait, or the page would ask in vain.
    await this.step('log the version', () => this.logging.info('Version', app.getVersion()));
    void this.step('remove what the last run left', () =>
      removeWorkFolders(this.appConfiguration.appDataFolder),
    );
    await this.step('read the deployment file', () => this.appConfiguration.initialize());
    await this.step('forget a former organisation', () =>
      this.packageConfiguration.forgetFormerOrganisation(),
    );
    await this.step('answer the pages', () => this.windowEvents.subscribe());
    // What follows keeps the program busy, and the page would get its files late.
    if (this.windows.isOpenAtStart) await within(FIRST_PAGE_WAIT_MS, this.pages.firstPageStarts);
    await this.step('get the package configuration', () => this.configure());
    await this.step('start at login', () => this.startAtLoginOnMac());
    await this.step('Error trying to copy initial SDK resources', () =>
      this.initialFiles.copyInitialManifestFiles(),
    );
    await this.step('hold a quit until all is put away', () => this.holdQuit());
    await within(
      DEVICES_WAIT_MS,
      this.step('look for devices', () => this.devices.subscribe()),
    );
    await this.step('look for cameras', () => this.cameras.startDetection());
    this.later(timing.SOFTPHONESTARTUP_DELAY, 'start the softphones', () => this.softphones.start());
    this.later(timing.CHECK_FOR_UPDATES_DELAY, 'look for updates', () =>
      this.updates.checkCloudForUpdate(true),
    );
  }

  /**
   * Somebody starts the program while it runs. One that is ending can't be shown any more: it starts anew once it has
   * ended, with the present arguments if there are no others. Answers whether that is so.
   */
  startAnewIfEnding(args = process.argv.slice(1)): boolean {
    if (this.quitting === 'no') return false;
    if (!this.startsAnew) app.relaunch({ args });
    return (this.startsAnew = true);
  }

  /** Puts away what would be harmed by a sudden end. */
  async close(): Promise<void> {
    this.updates.stop(); // first: nobody else stops an updater that begins meanwhile
    const ends = await Promise.allSettled([
      this.letGoOfDevices(),
      this.softphones.stop(),
      this.diagnostics.stop(),
    ]);
    for (const end of ends) if (end.status === 'rejected') this.logging.error(source, 'close', end.reason);
  }

  private async letGoOfDevices(): Promise<void> {
    await within(CAMERAS_WAIT_MS, this.cameraGuard.putBack());
    await this.devices.dispose();
  }

  private async step(name: string, run: () => unknown): Promise<void> {
    try {
      await run();
    } catch (error) {
      this.logging.error(source, 'start', name, error);
    }
  }

  /** Nothing starts any more once the program ends: it would be left behind. */
  private later(milliseconds: number, name: string, run: () => unknown): void {
    setTimeout(() => this.quitting === 'no' && void this.step(name, run), milliseconds);
  }

  private async configure(): Promise<void> {
    const configuration = this.packageConfiguration.initialize().then(
      () => this.logging.info(source, 'start', 'appConfiguration.initialized successfully'),
      (error: unknown) =>
        this.logging.warn(
          source,
          'start',
          'appConfiguration.initialized failed - continue to use last (or default) values',
          error,
        ),
    );
    await within(CONFIGURATION_WAIT_MS, configuration);
  }

  /** The installer starts the program with an argument of its own. */
  private startAtLoginOnMac(): void {
    if (process.platform !== 'darwin') return;
    const args = process.argv.slice(app.isPackaged ? 1 : 2); // a developer's start names the program to run
    this.startAtLogin.setAutoStartDependentOnManaged(args.some((arg) => !isOwnSwitch(arg)));
  }

  private followSessionEnd(): void {
    followSessionEnd({
      isUpdating: () => this.appState.deviceUpdateIsInProgress.value,
      hasToPutAway: () => this.cameraGuard.hasToPutBack || this.diagnostics.isCollecting,
    });
  }

  private holdQuit(): void {
    app.on('before-quit', (event) => {
      if (this.quitting === 'stopped') return;
      event.preventDefault();
      if (this.quitting === 'stopping') return;
      this.quitting = 'stopping';
      void within(QUIT_WAIT_MS, this.close()).finally(() => {
        this.quitting = 'stopped';
        this.windows.quit(); // without asking the pages: the devices are gone already
      });
    });
  }
}
