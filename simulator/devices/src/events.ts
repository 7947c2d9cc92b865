import type {
  enumBTPairedListType,
  enumDeviceBtnType,
  enumNetworkInterface,
  enumUploadEventStatus,
  enumWLANConnectionStatus,
} from '@shared/models/sdk-enums';
import type { PairedDevice, WlanScanEntry } from './calls/awaited';

/** What a device tells the program of its own accord, with the arguments of each event. */
export interface DeviceEvents {
  btnPress: [code: enumDeviceBtnType, value: boolean];
  onBatteryStatusUpdate: [levelInPercent: number, isCharging: boolean, isBatteryLow: boolean];
  onBTParingListChange: [change: { listType: enumBTPairedListType; pairedDevice: PairedDevice[] }];
  onUploadProgress: [status: enumUploadEventStatus, percentage: number];
  onCameraStatusEvent: [isStreaming: boolean];
  onondrixConnectionStatusEvent: [isConnected: boolean];
  onNetworkStatusChangedEvent: [which: enumNetworkInterface];
  onWLANScanResultEvent: [networks: WlanScanEntry[]];
  onWLANConnectionStatusEvent: [status: enumWLANConnectionStatus];
  onDevLogEvent: [entry: { 'Raw data'?: string }];
  onDiagLogEvent: [];
}
