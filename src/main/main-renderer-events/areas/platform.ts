/*
 * Hands requests for paths, system information, the clipboard, dialogs and files to the service in
 * charge and returns its answer as it comes. File access takes two routes: the `Fs` events go to
 * `pageFiles`, while `WriteToFile` goes to `files`. A path reported as picked is recorded in
 * `chosenFiles`, the kind of record that the firmware and room boundary handlers check before they
 * open a file, so the report has to come before such a request.
 */
import {
  BridgeApiEvents,
  BridgeReports,
  ClipboardEvents,
  DialogEvents,
  FileServiceEvents,
} from '@shared/events';
import { type ChosenFiles } from '../../services/platform/chosen-files';
import { type FileService } from '../../services/platform/file.service';
import { type DialogService } from '../../services/windows/dialog.service';
import { type FSBridgeService } from '../../services/platform/fs-bridge.service';
import { type PlatformBridgeService } from '../../services/platform/platform-bridge.service';
import { type Handlers } from '../handlers';

export interface PlatformServices {
  platform: PlatformBridgeService;
  pageFiles: FSBridgeService;
  files: FileService;
  /**
   * Only `add` is offered: this table can record a picked file but can't check one.
   */
  chosenFiles: Pick<ChosenFiles, 'add'>;
  dialogs: DialogService;
}

/** What stands behind `appBridge.platform` and `appBridge.fs`, and the files that a page saves. */
export const platformHandlers = ({
  platform,
  pageFiles,
  files,
  chosenFiles,
  dialogs,
}: PlatformServices): Handlers => ({
  [BridgeApiEvents.PlatformGetPaths]: () => platform.getPaths(),
  [BridgeApiEvents.PlatformGetInfo]: () => platform.getInfo(),
  [BridgeApiEvents.PlatformGetPathSeparator]: () => platform.getPathSeparator(),
  // The page sends its segments as one array, which is spread into separate arguments: ['a', 'b']
  // becomes joinPath('a', 'b').
  [BridgeApiEvents.PlatformJoinPath]: (segments) => platform.joinPath(...segments),
  [BridgeApiEvents.PlatformResolvePath]: (segments) => platform.resolvePath(...segments),
  [BridgeApiEvents.PlatformGetDirName]: (filePath) => platform.getDirName(filePath),
  [BridgeApiEvents.PlatformGetEnv]: (name) => platform.getEnvironmentVariable(name),
  [BridgeApiEvents.PlatformGetAppDirName]: () => platform.getAppDirName(),
  [BridgeApiEvents.PlatformGetWindowTitle]: { byAsker: ({ page }) => platform.getWindowTitle(page) },
  [BridgeApiEvents.FsExists]: (filePath) => pageFiles.fileExists(filePath),
  [BridgeApiEvents.FsReadFile]: (filePath, encoding) => pageFiles.readFile(filePath, encoding),
  [BridgeApiEvents.FsWriteFile]: (filePath, data) => pageFiles.writeFile(filePath, data),
  [BridgeApiEvents.FsIsPathAllowed]: (filePath) => pageFiles.isPathAllowed(filePath),

  [ClipboardEvents.CopyText]: (text) => platform.copyText(text),
  // An empty path, as a cancelled dialog gives, isn't recorded, and the path comes back unchanged
  // either way.
  [BridgeReports.FilePicked]: (filePath) => chosenFiles.add(filePath),
  [DialogEvents.ShowSaveDialog]: (options) => dialogs.askWhereToSave(options),
  [FileServiceEvents.WriteToFile]: ({ filePath, data }) => files.writeToFile(filePath, data),
});
