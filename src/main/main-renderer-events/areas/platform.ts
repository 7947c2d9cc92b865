import { BridgeApiEvents, DialogEvents, FileServiceEvents } from '@shared/events';
import { BrowserWindow, dialog } from 'electron';
import { type FileService } from '../../services/platform/file.service';
import { type FSBridgeService } from '../../services/platform/fs-bridge.service';
import { type PlatformBridgeService } from '../../services/platform/platform-bridge.service';
import { handleChannel } from '../../channels/channels';
import { type Handlers } from '../handlers';

export interface PlatformServices {
  platform: PlatformBridgeService;
  pageFiles: FSBridgeService;
  files: FileService;
}

/** Files that a page may write because the user has just chosen them, and the page's own title. */
export function subscribeToPageRequests({ platform, files }: PlatformServices): void {
  handleChannel(BridgeApiEvents.PlatformGetWindowTitle, ({ page }) => platform.getWindowTitle(page));
  handleChannel(DialogEvents.ShowSaveDialog, async ({ page }, options) => {
    const window = BrowserWindow.getFocusedWindow();
    const chosen = await (window ? dialog.showSaveDialog(window, options) : dialog.showSaveDialog(options));
    if (!chosen.canceled) files.permitWriting(page.id, chosen.filePath);
    return chosen;
  });
  handleChannel(FileServiceEvents.WriteToFile, ({ page }, { filePath, data }) =>
    files.writeToFile(page.id, filePath, data),
  );
}

/** What stands behind `appBridge.platform` and `appBridge.fs`. */
export const platformHandlers = ({ platform, pageFiles }: PlatformServices): Handlers => ({
  [BridgeApiEvents.PlatformGetPaths]: () => platform.getPaths(),
  [BridgeApiEvents.PlatformGetInfo]: () => platform.getInfo(),
  [BridgeApiEvents.PlatformGetPathSeparator]: () => platform.getPathSeparator(),
  [BridgeApiEvents.PlatformJoinPath]: (segments) => platform.joinPath(...segments),
  [BridgeApiEvents.PlatformResolvePath]: (segments) => platform.resolvePath(...segments),
  [BridgeApiEvents.PlatformGetDirName]: (filePath) => platform.getDirName(filePath),
  [BridgeApiEvents.PlatformGetEnv]: (name) => platform.getEnvironmentVariable(name),
  [BridgeApiEvents.PlatformGetAppDirName]: () => platform.getAppDirName(),
  [BridgeApiEvents.FsExists]: (filePath) => pageFiles.fileExists(filePath),
  [BridgeApiEvents.FsReadFile]: (filePath, encoding) => pageFiles.readFile(filePath, encoding),
  [BridgeApiEvents.FsWriteFile]: (filePath, data) => pageFiles.writeFile(filePath, data),
  [BridgeApiEvents.FsIsPathAllowed]: (filePath) => pageFiles.isPathAllowed(filePath),
});
