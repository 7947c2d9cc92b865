/** Sends nothing, and so collects nothing. */
export class AnalyticsService {
  async postDeviceDetectionEventsAsync(): Promise<void> {}
  async postDeviceNetworkInterfacesAsync(): Promise<void> {}
  async postDeviceBatteryEventsAsync(): Promise<void> {}
}
