export enum enumAnalyticsLoggingLevel {
  BASIC = 'Basic',
  FULL = 'Full',
}

/** Where the collector takes each kind of event, below its address. */
export enum AuthorizedAnalyticsApi {
  basePart = 'api/v2/analytics',
  APPLICATION_EVENT = 'client-info',
  DEVICE_DETECTION_EVENT = 'device-info',
  BATTERY_EVENT = DEVICE_DETECTION_EVENT,
  DEVICE_EVENT = 'device-usage',
  STREAMING_EVENT = 'streaming-events',
  SOFTPHONE_EVENT = 'softphone-info',
  NETWORK_INTERFACE_EVENT = DEVICE_DETECTION_EVENT,
}
