import {
  type BatteryStatus,
  type CameraControl,
  type CameraPresetType,
  type enumWLANConnectionStatus,
  type FirmwareRelease,
  type FirmwareUpdateOption,
  type FirmwareVersionBundle,
  type MorvaDeviceSetting,
  type NetworkStatus,
  type OS,
  type SliderData,
  type StreamingStatus,
  type WlanScanEntry,
} from '@shared/models';
import { type Observable } from 'rxjs';

import { type MorvaDeviceInfoEvent, type MorvaNetworkInterfaceEvent } from '../../models/analytics-events';
import { type DeviceAdapter } from '../../models/device-adapter';
import { type UvcDeviceSource } from '../../models/uvc-device';
import { type FirmwareUpdateProgress, type ZorDevicesService } from '../zor-devices';

export interface Log {
  debug(...values: unknown[]): void;
  info(...values: unknown[]): void;
  warn(...values: unknown[]): void;
  error(...values: unknown[]): void;
}

export interface Platform {
  readonly currentOS: OS;
  isMacOS(): boolean;
}

/** Tells the windows. */
export interface DeviceEvents {
  deviceAttached(device: DeviceAdapter): void;
  deviceUpdated(device: DeviceAdapter, namesChanged: boolean): void;
  deviceDettached(deviceId: string): void;
  deviceBatteryUpdated(deviceId: string, status: BatteryStatus): void;
  deviceNetworkStatusChanged(status: NetworkStatus): void;
  ondrixConnectionStatusEvent(deviceId: string, status: boolean): void;
  onWLANConnectionStatusChanged(status: enumWLANConnectionStatus): void;
  onWLANScanResultEvent(networks: WlanScanEntry[]): void;
}

export interface DeviceAnalytics {
  postDeviceDetectionEventsAsync(events: MorvaDeviceInfoEvent[]): Promise<void>;
  postDeviceNetworkInterfacesAsync(events: MorvaNetworkInterfaceEvent[], postNow?: boolean): Promise<void>;
}

/** Pictures and documents from the maker's cloud. */
export interface DeviceAssets {
  downloadHiResDeviceImage(
    productId: number,
    vendorId: number,
    variant?: string,
    firmwareVersion?: string,
  ): Promise<string>;
  getDeviceNamedAssetImagePath(
    productId: number,
    variant: string,
    assetName: string,
    firmwareVersion?: string,
  ): Promise<string>;
  getRegulatoryCertificationUrl(
    productId: number,
    variant: string,
    firmwareVersion?: string,
  ): Promise<string | null>;
}

export interface CameraEvents {
  on(event: 'video-attach', listener: (camera: UvcDeviceSource) => void): unknown;
  on(event: 'video-detach', listener: (devicePath: string) => void): unknown;
  on(
    event: 'onStreamingStatusUpdate',
    listener: (devicePath: string, status: StreamingStatus) => void,
  ): unknown;
}

type Ask<Answer = unknown, Args extends unknown[] = []> = (id: string, ...args: Args) => Promise<Answer>;

export interface CameraControls {
  cameraControls: SliderData[];
  ptzControls: SliderData[];
}

/** What the registry passes on to the service of the camera API's cameras. */
export interface UvcOperations {
  attachDevice(camera: UvcDeviceSource): void;
  detachDevice(id: string): void;

  getImagePath: Ask<string>;
  getImageThumbnailPath: Ask<string>;
  getDeviceSettings: Ask<MorvaDeviceSetting[]>;
  getDeviceSettingDetails: Ask<MorvaDeviceSetting[], [guid: string]>;
  /** Resolves 0, or the camera's own code when it refuses. */
  setDeviceSettings: Ask<number, [settings: MorvaDeviceSetting[], managed?: boolean]>;
  restoreDefaultSettings: Ask<number>;

  fw_getFirmwareVersion: Ask<FirmwareVersionBundle>;
  /** An empty text after a failed look-up. */
  fw_getLatestFirmwareInformation: Ask<FirmwareRelease[] | ''>;
  fw_downloadFirmware: Ask<string, [release: FirmwareRelease, isStreamFile?: boolean, signal?: AbortSignal]>;
  fw_updateFirmware(
    id: string,
    firmwareFile: string,
    options?: FirmwareUpdateOption[],
  ): Observable<FirmwareUpdateProgress>;

  getCameraControls: Ask<CameraControls>;
  setCameraControlValue: Ask<boolean, [control: CameraControl, value: number | string]>;
  setCameraControlAutoEnabled: Ask<
    boolean,
    [control: CameraControl, currentValue: number | string, enabled: boolean]
  >;
  saveCameraControls: Ask<boolean, [preset: CameraPresetType]>;
  restoreCameraControls: Ask<SliderData[], [preset: CameraPresetType]>;
}

export interface UpdateState {
  readonly deviceUpdateIsInProgress: { readonly value: boolean };
}

/** Whom the registry works with. */
export interface Neighbours {
  readonly platform: Platform;
  readonly windows: DeviceEvents;
  readonly analytics: DeviceAnalytics;
  readonly log: Log;
  readonly zorDevices: ZorDevicesService;
  readonly uvcDevices: UvcOperations;
  readonly assets: DeviceAssets;
  readonly appState: UpdateState;
}
