/** Who serves a device: the device SDK, or the camera API (`Uvc`). */
export enum enumDeviceType {
  Zor = 0,
  NonZor = 1,
  Uvc = 2,
  Unknown = 3,
}

/** USB vendors whose devices are the maker's own. */
export enum vendorIDs {
  MORVA = 2830,
  VIDORA = 11155,
}

export enum enumUploadStatus {
  Upload_InProgress = 0,
  Upload_Completed = 1,
  Upload_Error = 2,
}

/** Where a paired Bluetooth device stands with its dongle. */
export enum enumConnectionStatus {
  CONNECTED = 0,
  DISCONNECTED = 1,
  CONNECTING = 2,
  DISCONNECTING = 3,
}

/** The two pictures that a camera can give at the same time. */
export enum enumStreamType {
  Main = 0,
  Content = 1,
}
