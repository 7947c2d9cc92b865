/** What the help page tells about the installation. */
export interface AppVersionInfo {
  appVersion: string;
  /** Told by the running device SDK; `nodeSdkVersion` is that of its module. */
  zorSdkVersion: string;
  uvcSdkVersion: string;
  nodeSdkVersion: string;
  fwuToolVersion: string;
  commitId: string;
}

/** Whether a newer version of the application exists, and where. */
export interface MorvaAppUpdateStatus {
  releaseNotes: string;
  downloadUrl: string;
  updateAvailable: boolean;
  currentVersion: string;
  latestVersion: string;
}
