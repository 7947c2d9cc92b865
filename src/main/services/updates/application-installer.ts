import { app, dialog } from 'electron';
import { mkdir, mkdtemp } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { environment } from '../../environments/environment';
import { cleanUpFolder } from '../../helpers/file-helpers';
import { type UtilityService } from '../platform/utility.service';
import { isSignedBy } from './code-signature';
import { type UpdateService } from './update.service';

const isOurs = (installer: string) => isSignedBy(environment.publisher, installer);

/** The page that asked for the update gets no answer, so the user is told here. */
function tell(detail: string): void {
  void dialog.showMessageBox({ type: 'error', message: 'Morva Pallex was not updated', detail });
}

async function orTell<Answer>(step: Promise<Answer>, detail: (reason: string) => string): Promise<Answer> {
  try {
    return await step;
  } catch (error) {
    tell(detail((error as Error).message));
    throw error;
  }
}

/**
 * Downloads of the application's own updates. A page gives each a name and later asks for it to be run by this name;
 * where the file lies is decided here, so that nothing but a checked download can be run.
 */
export class ApplicationInstaller {
  private readonly folder = join(app.getPath('userData'), 'installers');
  private readonly downloads = new Map<string, string>();
  /** What an earlier run left behind has been installed or given up. */
  private readonly isCleared: Promise<void>;

  constructor(
    private readonly updates: Pick<UpdateService, 'downloadFile' | 'install'>,
    private readonly utility: Pick<UtilityService, 'executeExternalProgram'>,
    private readonly isTrusted = isOurs,
  ) {
    // An installer that still runs keeps its file until the next start.
    this.isCleared = cleanUpFolder(this.folder);
  }

  async download(url: string, name: string): Promise<void> {
    await this.isCleared;
    await mkdir(this.folder, { recursive: true });
    const installer = join(await mkdtemp(join(this.folder, 'update-')), `installer${extname(name)}`);
    await this.updates.downloadFile(url, installer);
    this.downloads.set(name, installer);
  }

  async run(name: string): Promise<void> {
    const installer = this.downloads.get(name);
    if (!installer) throw new Error(`"${name}" was not downloaded`);
    await this.updates.install(() => this.start(installer, name));
  }

  private async start(installer: string, name: string): Promise<void> {
    const isGenuine = await orTell(
      this.isTrusted(installer),
      (reason) => `Whether the installer comes from the publisher could not be checked: ${reason}`,
    );
    if (!isGenuine) {
      tell(
        'The downloaded installer is damaged or does not come from the publisher. Please try again later.',
      );
      throw new Error(`The installer "${name}" is not signed by the publisher`);
    }
    await orTell(
      this.utility.executeExternalProgram(installer),
      (reason) => `The installer could not be started: ${reason}`,
    );
  }
}
