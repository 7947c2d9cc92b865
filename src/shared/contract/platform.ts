import { BridgeApiEvents, BridgeReports, ClipboardEvents, DialogEvents, FileServiceEvents } from '../events';
import {
  type PlatformInfo,
  type PlatformPaths,
  type SaveDialogOptions,
  type SaveDialogResult,
  type SpecialDirectoryType,
} from '../models';
import { invoke, send } from './channel';

type TextEncoding = 'utf8' | 'utf16le' | 'latin1' | 'ascii';

export const platform = {
  [BridgeApiEvents.PlatformGetPaths]: invoke<[], PlatformPaths>(),
  [BridgeApiEvents.PlatformGetInfo]: invoke<[], PlatformInfo>(),
  [BridgeApiEvents.PlatformGetAppDirName]: invoke<[], string>(),
  [BridgeApiEvents.PlatformGetPathSeparator]: invoke<[], string>(),
  [BridgeApiEvents.PlatformJoinPath]: invoke<[segments: string[]], string>(),
  [BridgeApiEvents.PlatformResolvePath]: invoke<[segments: string[]], string>(),
  [BridgeApiEvents.PlatformGetDirName]: invoke<[filePath: string], string>(),
  [BridgeApiEvents.PlatformGetEnv]: invoke<[name: string], string | undefined>(),
  [BridgeApiEvents.PlatformGetWindowTitle]: invoke<[], string>(),
  [BridgeApiEvents.FsExists]: invoke<[filePath: string], boolean>(),
  [BridgeApiEvents.FsReadFile]: invoke<[filePath: string, encoding?: TextEncoding], string>(),
  [BridgeApiEvents.FsWriteFile]: invoke<[filePath: string, data: string]>(),
  [BridgeApiEvents.FsIsPathAllowed]: invoke<[filePath: string], boolean>(),

  [BridgeReports.FilePicked]: send<[filePath: string]>(),

  [FileServiceEvents.WriteToFile]: invoke<[file: { filePath: string; data: string | Uint8Array }]>(),
  [FileServiceEvents.GetSpecialDirectory]: invoke<
    [of: { specialDirectoryName: SpecialDirectoryType; fileName: string }],
    string
  >(),
  [FileServiceEvents.GetAllUsersAppDataFolder]: invoke<[], string>(),

  [ClipboardEvents.CopyText]: invoke<[text: string]>(),
  [DialogEvents.ShowSaveDialog]: invoke<[options: SaveDialogOptions], SaveDialogResult>(),
};
