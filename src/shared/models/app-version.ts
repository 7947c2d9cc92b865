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
