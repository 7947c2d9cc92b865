/**
 * Names for softphone messages; readiness has two values, so asking and the completed answer stay
 * distinct.
 */
export enum SoftphoneEvents {
  GetServiceReady = 'get-softphone-service-ready',
  GetServiceReadyComplete = 'get-softphone-service-ready-complete',
  SetDeviceAttach = 'set-softphone-device-attach',
  SetPreference = 'set-softphone-preference',
  SetPresence = 'set-softphone-presence',
  GetData = 'get-softphone-data',
  SendData = 'send-softphone-data',
}
