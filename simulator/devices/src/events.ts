/*
 * Ties each event name to a tuple of its arguments, so that the `raise` of a device and the `on`
 * and `off` of its handle check the same list.
 */
import type { PairingListChange } from './calls/bluetooth';
import type { DevLogRecord } from './calls/logs';
import type { WlanNetwork } from './calls/wlan';
import type {
  enumDeviceBtnType,
  enumNetworkInterface,
  enumUploadEventStatus,
  enumWLANConnectionStatus,
} from './vocabulary';

/** What a device tells the program of its own accord, with the arguments of each event. */
export interface DeviceEvents {
  btnPress: [code: enumDeviceBtnType, value: boolean];
  onBTParingListChange: [change: PairingListChange];
  onUploadProgress: [status: enumUploadEventStatus, percentage: number];
  /**
   * The order counts, as `raise` spreads the tuple: a listener gets level, charging and low as
   * three separate arguments.
   */
  onBatteryStatusUpdate: [levelInPercent: number, isCharging: boolean, isBatteryLow: boolean];
  onCameraStatusEvent: [isStreaming: boolean];
  onondrixConnectionStatusEvent: [isConnected: boolean];
  onNetworkStatusChangedEvent: [which: enumNetworkInterface];
  onWLANScanResultEvent: [networks: WlanNetwork[]];
  onWLANConnectionStatusEvent: [status: enumWLANConnectionStatus];
  onDevLogEvent: [record: DevLogRecord];
  /**
   * The empty tuple means that it is raised without arguments.
   */
  onDiagLogEvent: [];
}
