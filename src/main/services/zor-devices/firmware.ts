import type { DeviceType } from '@ostrel/morva-sdk';
import {
  type FirmwareRelease,
  type FirmwareReturnCode,
  type FirmwareUpdateOption,
  type FirmwareVersionBundle,
  enumAPIReturnCode,
  enumDeviceFeature,
  ReturnCodeType,
  UNKNOWN_FIRMWARE,
} from '@shared/models';
import { join } from 'node:path';
import { type Observable, ReplaySubject } from 'rxjs';

import { codeOf, messageOf } from '../../helpers/failures';
import { cleanUpFolder, plainName } from '../../helpers/file-helpers';
import { makeWorkFolder } from '../../helpers/work-folder';
import { type FirmwareInfoService } from '../updates/firmware-info.service';
import { type PallexFirmwareUpdaterService } from '../updates/pallex-firmware-updater.service';
import { type UpdateReturnCodeService } from '../updates/update-return-code.service';
import { type LoggingService } from '../logging/logging.service';
import { type AppConfigurationService } from '../settings/app-configuration.service';
import { type AttachedDevices, SOURCE } from './attached-devices';
import { ask, failWith, operationsOf } from './device-calls';
import { type IdentityOperations } from './identity';

/** The last item of an update is the one with a `code`. */
export interface FirmwareUpdateProgress {
  /** In percent. */
  progress: number;
  requirePostInstallAction?: boolean;
  code?: FirmwareReturnCode;
}

/** What the service needs of those that know releases and run updates. */
export interface FirmwareNeeds {
  readonly packageConfiguration: { readonly morvaConfiguration: { readonly firmwareEndpoint?: string } };
  readonly appConfiguration: Pick<AppConfigurationService, 'appDataFolder'>;
  readonly updateReturnCode: Pick<UpdateReturnCodeService, 'onUpdateReturnCode'>;
  readonly firmwareUpdater: Pick<PallexFirmwareUpdaterService, 'updateFirmware'>;
  readonly firmwareInfo: Pick<FirmwareInfoService, 'getFirmwareInfo' | 'downloadFirmware'>;
}

/** The product id as it is printed on devices and in the updater's log. */
const formatDevicePid = (productId: number): string => productId.toString(16).toUpperCase().padStart(4, '0');

/** Versions of a device, releases for it, and running an update. */
export function firmwareOperations(
  devices: AttachedDevices,
  logging: Pick<LoggingService, 'info' | 'warn' | 'error'>,
  {
    isFeatureSupported,
    getTunePackVersion,
  }: Pick<IdentityOperations, 'isFeatureSupported' | 'getTunePackVersion'>,
  needs: FirmwareNeeds,
) {
  const device = operationsOf(devices, {
    fw_getFirmwareFilePath: ask('getFirmwareFilePathAsync', failWith(''), { logAs: 'getFirmwareFilePath' }),
  });

  /** The firmware service's address without a path. */
  function firmwareBaseUrl(): string {
    const { protocol, host } = new URL(needs.packageConfiguration.morvaConfiguration.firmwareEndpoint ?? '');
    return `${protocol}//${host}`;
  }

  const logVersionFailure = (call: string, error: unknown): void =>
    logging.error(SOURCE, 'fw_getFirmwareVersion', call, messageOf(error));

  /** Some devices know no bundle, only a version. */
  async function readVersions(target: DeviceType): Promise<Partial<FirmwareVersionBundle> | undefined> {
    try {
      const { parent, child } = await target.getFirmwareVersionBundleAsync();
      // A dongle would show its headset a second time.
      return { self: parent, child: target.isDongleDevice ? '' : child };
    } catch (bundleError) {
      let self: string | undefined;
      if (codeOf(bundleError) === enumAPIReturnCode.Return_ParameterFail) {
        try {
          self = await target.getFirmwareVersionAsync();
        } catch (error) {
          logVersionFailure('getFirmwareVersionAsync', error);
          return undefined;
        }
      }
      logVersionFailure('getFirmwareVersionBundleAsync', bundleError);
      return self === undefined ? {} : { self };
    }
  }

  async function readFirmwareVersion(target: DeviceType): Promise<FirmwareVersionBundle> {
    const unknown: FirmwareVersionBundle = { self: UNKNOWN_FIRMWARE, child: '', components: [] };
    const versions = await readVersions(target);
    if (!versions) return unknown;
    const tunePack = target.isDongleDevice ? undefined : await getTunePackVersion(target);
    return { ...unknown, ...versions, components: tunePack ? [tunePack] : [] };
  }

  return {
    ...device,
    formatDevicePid,
    readFirmwareVersion,

    fw_getFirmwareVersion: async (id: string): Promise<FirmwareVersionBundle> =>
      readFirmwareVersion(devices.get(id)),

    async fw_getLatestFirmwareInformation(id: string): Promise<FirmwareRelease[] | undefined> {
      const target = devices.get(id);
      try {
        const { vendorID, productID, variant } = target;
        const info = await needs.firmwareInfo.getFirmwareInfo(
          vendorID,
          productID,
          variant,
          firmwareBaseUrl(),
        );
        return info.releases;
      } catch (error) {
        devices.logError('fw_getLatestFirmwareInformation', target, error);
        return undefined;
      }
    },

    /** Resolves with the path of the file, which belongs to the caller, as does the folder that holds nothing else. */
    async fw_downloadFirmware(
      id: string,
      release: FirmwareRelease,
      isStreamFile = false,
      signal?: AbortSignal,
    ): Promise<string> {
      const target = devices.find(id);
      const baseUrl = firmwareBaseUrl();
      const folder = await makeWorkFolder(needs.appConfiguration.appDataFolder, 'firmware');
      const filePath = join(folder, plainName(release.fileName || 'fw.zip'));
      try {
        await needs.firmwareInfo.downloadFirmware(release, filePath, baseUrl, isStreamFile, { signal });
        return filePath;
      } catch (error) {
        if (target && !signal?.aborted) devices.logError('downloadFirmware failed', target, error);
        await cleanUpFolder(folder);
        throw error;
      }
    },

    /** Starts at once. The update ends with an item that holds a `code`, also when the device refused the firmware. */
    fw_updateFirmware(
      id: string,
      imagePath: string,
      options?: FirmwareUpdateOption[],
    ): Observable<FirmwareUpdateProgress> {
      const target = devices.get(id);
      const { productID, deviceName, ESN } = target;
      const which = `${deviceName} (S/N: ${ESN}) with PID: 0x${formatDevicePid(productID)}`;
      const log = (level: 'info' | 'warn', text: string) => logging[level](SOURCE, 'updateFirmware', text);
      // Replays, since whoever asked may get hold of the stream a moment later.
      const progress$ = new ReplaySubject<FirmwareUpdateProgress>();

      log('info', `starting firmware update for ${which}, using image file ${imagePath}`);
      needs.firmwareUpdater
        .updateFirmware(
          productID,
          imagePath,
          target.isInFirmwareUpdateMode ? undefined : ESN,
          (progress) => progress$.next({ progress }),
          options,
        )
        .then((exitCode) => {
          const code = needs.updateReturnCode.onUpdateReturnCode(exitCode);
          const isUpdated = code.type === ReturnCodeType.Success || code.type === ReturnCodeType.Info;
          if (isUpdated) log('info', `firmware successfully updated on ${which}, FWU exit code ${exitCode}`);
          else log('warn', `firmware update failed for ${which}, FWU exit code ${exitCode}`);
          const requirePostInstallAction = code.type !== ReturnCodeType.Success;
          progress$.next({ progress: 100, requirePostInstallAction, code });
          progress$.complete();
        })
        .catch((error: unknown) => {
          logging.error(SOURCE, 'updateFirmware', 'firmware updater general error', error);
          progress$.error(error);
        });
      return progress$.asObservable();
    },

    async getRemoteControlFirmwareVersionAsync(id: string): Promise<string> {
      const target = devices.get(id);
      if (!(await isFeatureSupported(id, enumDeviceFeature.RemoteControl)))
        return 'Device has no remote control';
      try {
        return await target.getRemoteControlFirmwareVersionAsync();
      } catch {
        return 'No remote control connected';
      }
    },
  };
}
