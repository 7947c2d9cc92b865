/** What the window bridge asks for when a page uses `appBridge.platform` or `appBridge.fs`. */
export enum BridgeApiEvents {
  PlatformGetPaths = '[Bridge API]: Platform Get Paths',
  PlatformGetInfo = '[Bridge API]: Platform Get Info',
  PlatformGetAppDirName = '[Bridge API]: Platform Get App Dir Name',
  PlatformGetPathSeparator = '[Bridge API]: Platform Get Path Separator',
  PlatformJoinPath = '[Bridge API]: Platform Join Path',
  PlatformResolvePath = '[Bridge API]: Platform Resolve Path',
  PlatformGetDirName = '[Bridge API]: Platform Get Dir Name',
  PlatformGetEnv = '[Bridge API]: Platform Get Env',
  PlatformGetWindowTitle = '[Bridge API]: Platform Get Window Title',
  FsExists = '[Bridge API]: FS Exists',
  FsReadFile = '[Bridge API]: FS Read File',
  FsWriteFile = '[Bridge API]: FS Write File',
  FsIsPathAllowed = '[Bridge API]: FS Is Path Allowed',
}

/** What the window bridge tells of itself. It is proof of what the user did, since no page can say it. */
export enum BridgeReports {
  FilePicked = '[Bridge Report]: File Picked',
}

export enum FileServiceEvents {
  WriteToFile = 'write-data-to-file',
  GetSpecialDirectory = 'get-special-directory',
  GetAllUsersAppDataFolder = 'get-all-users-app-data-folder',
}

export enum ClipboardEvents {
  CopyText = 'clipboard:copyText',
}

export enum DialogEvents {
  ShowSaveDialog = 'dialog:showSaveDialog',
}
