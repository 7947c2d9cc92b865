import { type DeviceEventsSender } from '../windows/device-events-sender';
import { type AnalyticsService } from '../analytics/analytics.service';
import { type AssetService } from '../device-resources/asset.service';
import { type LoggingService } from '../logging/logging.service';
import { type UtilityService } from '../platform/utility.service';
import { type UvcDevicesService } from '../cameras/uvc-devices.service';
import { type ZorDevicesService } from '../zor-devices';

export type Log = Pick<LoggingService, 'debug' | 'info' | 'warn' | 'error'>;

/** Whom the registry works with. */
export interface Neighbours {
  readonly platform: Pick<UtilityService, 'isMacOS'>;
  /** Tells the windows. */
  readonly windows: Pick<
    DeviceEventsSender,
    | 'deviceAttached'
    | 'deviceUpdated'
    | 'deviceDettached'
    | 'deviceBatteryUpdated'
    | 'deviceNetworkStatusChanged'
    | 'ondrixConnectionStatusEvent'
    | 'onWLANConnectionStatusChanged'
    | 'onWLANScanResultEvent'
  >;
  readonly analytics: Pick<
    AnalyticsService,
    'postDeviceDetectionEventsAsync' | 'postDeviceNetworkInterfacesAsync'
  >;
  readonly log: Log;
  readonly zorDevices: ZorDevicesService;
  readonly uvcDevices: UvcDevicesService;
  /** Pictures and documents from the maker's cloud. */
  readonly assets: Pick<
    AssetService,
    'downloadHiResDeviceImage' | 'getDeviceNamedAssetImagePath' | 'getRegulatoryCertificationUrl'
  >;
  readonly appState: { readonly deviceUpdateIsInProgress: { readonly value: boolean } };
}
