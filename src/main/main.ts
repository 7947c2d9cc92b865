import { PAGE_SCHEME } from '@shared/contract/addresses';
import { WindowType } from '@shared/models';
import { app, dialog, Menu, protocol } from 'electron';
import { format } from 'node:util';
import { SERVICE_IDENTIFIER as ID } from './container/identifiers';
import { createContainer, type ServiceContainer } from './container/service-container';
import { type ApplicationService } from './services/application.service';
import { initLogger, processLog } from './services/logging/log-writers';
import { textOf } from './helpers/failures';
import { FLAGS, flagExistsInCommandLineArgs } from './helpers/process-helper';
import { type TelemetryService } from './services/logging/telemetry.service';
import { openPageSession } from './services/windows/page-session';

const APP_USER_MODEL_ID = 'com.morva.pallex';
const FOCUS_CHANGE_MS = 100;

/** Failures of the first moments are on the console only: the telemetry log comes with the services. */
let telemetry: Pick<TelemetryService, 'trackException'> | undefined;

// Whoever started the program may have closed it. A failure to write there would be told there, and so on for ever.
process.stderr.on('error', () => undefined);

const tellConsole = (...values: unknown[]) => process.stderr.write(`${format(...values)}\n`);

process.on('unhandledRejection', (reason, promise) => {
  tellConsole(reason, 'Unhandled Rejection at Promise', promise);
  telemetry?.trackException(new Error(`UnhandledRejection: ${textOf(reason)}`));
});
process.on('uncaughtException', (error) => {
  tellConsole(error, 'Uncaught Exception thrown');
  telemetry?.trackException(error);
});

// Cameras are for secure pages only.
protocol.registerSchemesAsPrivileged([
  {
    scheme: PAGE_SCHEME,
    privileges: { standard: true, secure: true, supportFetchAPI: true, codeCache: true },
  },
]);

// A page needs no names of other computers, and could tell a stranger what it knows by looking one up.
app.commandLine.appendSwitch('blink-settings', 'dnsPrefetchingEnabled=false');

// The shell's own menu is never seen, but its keys would reload pages, and end the program during an update.
const isMac = process.platform === 'darwin';
if (!isMac) Menu.setApplicationMenu(null);

// A second start builds nothing: the first one owns the settings file and the device SDK's folder.
if (app.requestSingleInstanceLock()) void app.whenReady().then(run);
else app.quit();

function run(): void {
  try {
    initLogger();
    if (process.platform === 'win32') app.setAppUserModelId(APP_USER_MODEL_ID);
    const services = createContainer();
    telemetry = services.get(ID.ITelemetryService);
    const application = services.get(ID.IApplication);
    const source = services.get(ID.IPageSource);
    openPageSession((address) => source.answer(address));
    protocol.handle('file', () => Response.error()); // where a server may redirect a request to
    listenToShell(services, application);
    if (isMac) Menu.setApplicationMenu(macMenu(() => services.get(ID.IWindowService).exit()));
    void application.start().then(() => app.dock?.hide());
  } catch (error) {
    processLog.error(error);
    dialog.showErrorBox('error', String(error));
    app.exit(1);
  }
}

function listenToShell(
  services: ServiceContainer,
  application: Pick<ApplicationService, 'startAnewIfEnding'>,
): void {
  const windows = services.get(ID.IWindowService);
  const openMainWindow = () =>
    windows.openWindow(WindowType.Main).catch((error) => telemetry?.trackException(error));

  app.on('second-instance', (_event, commandLine) => {
    if (application.startAnewIfEnding(commandLine.slice(1))) return;
    const quietly = process.platform === 'win32' && flagExistsInCommandLineArgs(commandLine, FLAGS.MINIMIZED);
    if (!quietly) void openMainWindow();
  });
  // On a Mac a new start of a running program comes this way, without a command line.
  app.on('activate', () => {
    if (!application.startAnewIfEnding()) void openMainWindow();
  });
  app.on('window-all-closed', () => undefined); // the tray icon stays; without a listener the shell would quit
  // Another window of the program may be about to take the focus.
  app.on('browser-window-blur', () => setTimeout(() => windows.checkApplicationFocus(), FOCUS_CHANGE_MS));
}

/** Hardly ever seen: it brings the system's commands and their keys to the windows. */
function macMenu(exit: () => void): Menu {
  const editing = ['undo', 'redo', 'cut', 'copy', 'paste', 'selectAll'] as const;
  return Menu.buildFromTemplate([
    { label: app.name, submenu: [{ label: `Quit ${app.name}`, accelerator: 'Cmd+Q', click: exit }] },
    { label: 'Edit', submenu: editing.map((role) => ({ role })) },
    { label: 'Window', submenu: [{ role: 'minimize' }, { role: 'close' }] },
  ]);
}
