import { app } from 'electron';
import log from 'electron-log/node';
import { join } from 'node:path';
import { isProductionBuild } from '../../environments/environment';

export type LogWriter = typeof log;

/** The log of the service process. */
export const processLog = log;

/** Another log beside it, in a file of its own. */
export function createLogWriter(logId: string, prefix: string, fileName?: string): LogWriter {
  const writer = log.create({ logId });
  if (fileName) writer.transports.file.fileName = fileName;
  writer.transports.console.level = false;
  writeInto(writer, prefix);
  return writer;
}

/** Sets up the log of the service process; everyone else only writes to it. */
export function initLogger(): void {
  writeInto(processLog, 'MorvaPallex.');
  app.setAppLogsPath();
  processLog.transports.file.level = 'debug';
  processLog.transports.console.level = isProductionBuild ? false : 'warn'; // for developers
  processLog.transports.console.useStyles = true;
}

/** The folder is asked for with each line: a log may be made before the folder is known. */
function writeInto({ transports }: LogWriter, prefix: string): void {
  transports.file.resolvePathFn = () => join(app.getPath('logs'), prefix + transports.file.fileName);
}
