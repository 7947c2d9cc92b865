import {
  type CameraControl,
  CameraPresetType,
  enumAPIReturnCode,
  enumFirmwareOptionGUIDS,
  type FirmwareRelease,
  type FirmwareUpdateOption,
  type FirmwareVersionBundle,
  type MorvaDeviceSetting,
  type SliderData,
  UNKNOWN_FIRMWARE,
} from '@shared/models';
import { type Observable, ReplaySubject } from 'rxjs';
import { type CameraApiDevice, type CameraPropertyValue } from 'vidoraapi';
import { codeOf, messageOf, textOf } from '../../helpers/failures';
import { type LoggingService } from '../logging/logging.service';
import { type FirmwareUpdateProgress } from '../zor-devices';
import { type AttachedCamera } from './video-plugin.service';
import { CameraReleases, type ReleaseSources } from './camera-releases';
import {
  mapControls,
  mapProperties,
  mapToProperyValues,
  mergeValuesToSettings,
  mergeValuesToSliders,
} from './mapper';

/** Support engineers look for both in the logs: what goes on with a camera, and its updates. */
const SOURCE = 'devices-videotype.service';
const UPDATE_SOURCE = 'devices-uvctype.service';

/** What the registry asks of the cameras that the camera API serves. A camera's id is its device path. */
export class UvcDevicesService {
  private cameras: CameraApiDevice[] = [];
  private readonly releases: CameraReleases;

  constructor(
    private readonly logging: Pick<LoggingService, 'info' | 'error'>,
    http: ReleaseSources['http'],
    appConfiguration: ReleaseSources['appConfiguration'],
    packageConfiguration: ReleaseSources['packageConfiguration'],
  ) {
    this.releases = new CameraReleases({ http, appConfiguration, packageConfiguration });
  }

  attachDevice(camera: AttachedCamera): void {
    this.cameras.push(camera);
  }

  /**
   * Makes a new list without any entry of that path; an unknown id changes nothing.
   */
  detachDevice(id: string): void {
    this.cameras = this.cameras.filter(({ devicePath }) => devicePath !== id);
  }

  /**
   * Answers undefined for an unknown id, where the private camera method throws.
   */
  getDeviceType(id: string): CameraApiDevice | undefined {
    return this.cameras.find(({ devicePath }) => devicePath === id);
  }

  /**
   * Being async, it turns the exception for an unknown id into a rejection.
   */
  async getImagePath(id: string): Promise<string> {
    return this.camera(id).imagePath;
  }

  async getImageThumbnailPath(id: string): Promise<string> {
    return this.camera(id).imageThumbnailPath;
  }

  // Settings

  async getDeviceSettings(id: string): Promise<MorvaDeviceSetting[]> {
    const camera = this.camera(id);
    this.logging.info(SOURCE, `calling getDeviceSettings for deviceId = ${id}`);
    // The arguments are evaluated in order, so the descriptors are read only after the values have
    // arrived.
    return mergeValuesToSettings(await camera.getProperties(), mapProperties(camera.properties));
  }

  async getDeviceSettingDetails(id: string, guid: string): Promise<MorvaDeviceSetting[]> {
    const camera = this.getDeviceType(id);
    // An unknown camera gives an empty list here, whereas getDeviceSettings rejects.
    if (!camera) return [];
    const rows = mapProperties(camera.properties?.filter((property) => property.guid === guid));
    this.logging.info(SOURCE, `calling getSingleDeviceSettings for deviceId = ${id}`);
    const value: CameraPropertyValue | undefined = await camera.getProperty(guid);
    // Without a value the merge gets undefined and returns the row as it was mapped, or no row
    // when the guid is unknown.
    return mergeValuesToSettings(value && [value], rows);
  }

  /** Resolves the camera's code when it refuses, or -1 when it gives none. */
  async setDeviceSettings(id: string, rows: MorvaDeviceSetting[]): Promise<number> {
    const camera = this.camera(id);
    // This and the lookup stand outside the try, so a wrong call rejects and only a refusal by the
    // camera becomes a code.
    if (!rows) throw new Error('argument error. Settings not set');
    this.logging.info(SOURCE, `calling setDeviceSettings for deviceId = ${id}`);
    try {
      await camera.setProperties(mapToProperyValues(rows));
      return enumAPIReturnCode.Return_Ok;
    } catch (error) {
      this.logging.info(SOURCE, `Error: ${messageOf(error)}`);
      return codeOf(error) ?? -1;
    }
  }

  /**
   * The lookup is inside the try, so an unknown id is also thrown as a number. Success is reported
   * as Device_Rebooted and not as Return_Ok.
   */
  async restoreDefaultSettings(id: string): Promise<number> {
    try {
      await this.camera(id).restoreProperties();
    } catch (error) {
      throw codeOf(error) ?? -1;
    }
    return enumAPIReturnCode.Device_Rebooted;
  }

  // Controls

  async getCameraControls(id: string): Promise<{ cameraControls: SliderData[]; ptzControls: SliderData[] }> {
    const camera = this.camera(id);
    const sliders = mergeValuesToSliders(
      await camera.getCameraControls(),
      mapControls(camera.cameraControls),
    );
    // A slider whose group is neither of the two below appears in neither list.
    const inGroup = (group: CameraPresetType) => sliders.filter((slider) => slider.group === group);
    return {
      cameraControls: inGroup(CameraPresetType.IMAGE_QUALITY),
      ptzControls: inGroup(CameraPresetType.PTZ),
    };
  }

  async setCameraControlValue(id: string, control: CameraControl, value: number | string): Promise<boolean> {
    // A value that is no number throws before anything is sent to the camera.
    await this.camera(id).setCameraControl({ control, value: wholeNumber(value) });
    return true;
  }

  async setCameraControlAutoEnabled(
    id: string,
    control: CameraControl,
    currentValue: number | string,
    enabled: boolean,
  ): Promise<boolean> {
    // The value travels with the switch: turning automatic white balance off with 4000 leaves the
    // control at 4000.
    await this.camera(id).setCameraControlAuto(control, wholeNumber(currentValue), enabled);
    return true;
  }

  async saveCameraControls(id: string, group: CameraPresetType): Promise<boolean> {
    await this.camera(id).SaveCameraControlsAsDefaults(group);
    return true;
  }

  /** Resolves the controls of both groups. */
  async restoreCameraControls(id: string, group: CameraPresetType): Promise<SliderData[]> {
    const camera = this.camera(id);
    try {
      // Has to come before the reset, which would otherwise go back to what saveCameraControls
      // stored: with 212 saved, the zoom returns to 100 only because of this.
      await camera.ClearCameraControlsDefaults(group);
      const values = await camera.ResetToCameraControlDefaults(group);
      return mergeValuesToSliders(values, mapControls(camera.cameraControls));
    } catch (error) {
      // The cause survives only as text in the message; its code and type are not passed on.
      throw new Error(`Clear camera controls image defaults rejected error: ${textOf(error)}`);
    }
  }

  // Firmware

  async fw_getFirmwareVersion(id: string): Promise<FirmwareVersionBundle> {
    const camera = this.camera(id);
    try {
      const version = await camera.getFirmwareVersion();
      // Removes the first C only: C1.5.0 becomes 1.5.0, and a version without a C stays as it is.
      return { self: version.replace('C', ''), child: '', components: [] };
    } catch (error) {
      this.logging.error(SOURCE, 'fw_getFirmwareVersion', id, 'error occurred', messageOf(error));
      // A camera that can't tell its version still gets an answer, so callers compare with
      // UNKNOWN_FIRMWARE. An unknown id does reject, since its lookup comes before the try.
      return { self: UNKNOWN_FIRMWARE, child: '', components: [] };
    }
  }

  async fw_getLatestFirmwareInformation(id: string): Promise<FirmwareRelease[] | ''> {
    try {
      // The lookup is inside the try as well, so an unknown id ends like a failed request: logged,
      // and answered with a text instead of a list.
      return await this.releases.list(this.camera(id));
    } catch (error) {
      this.logging.error(UPDATE_SOURCE, 'fw_getLatestFirmwareInformation failed', error);
      return '';
    }
  }

  /** Resolves with the path of the file, which belongs to the caller, as does the folder that holds nothing else. */
  async fw_downloadFirmware(
    id: string,
    { version }: Pick<FirmwareRelease, 'version'>,
    _isStreamFile?: boolean,
    signal?: AbortSignal,
  ): Promise<string> {
    // Nothing is caught here: an unknown camera, an unknown version or a broken download rejects
    // to the caller.
    return this.releases.download(this.camera(id), version, signal);
  }

  /** Starts at once. */
  fw_updateFirmware(
    id: string,
    firmwareFile: string,
    options: FirmwareUpdateOption[] = [],
  ): Observable<FirmwareUpdateProgress> {
    // The method isn't async, so an unknown id throws right at the call and not through the
    // stream.
    const camera = this.camera(id);
    // Replays, since whoever asked may get hold of the stream a moment later.
    const progress$ = new ReplaySubject<FirmwareUpdateProgress>();
    const tell = (progress: number) => progress$.next({ progress });
    // Either both ids or none are added as the last arguments of the update; they are passed only
    // when the microphone's setting is to change.
    const microphone = switchesMicrophone(camera, options) ? [camera.vid, camera.fwControlledSiblingPid] : [];
    // Runs without waiting for a subscriber, so subscribing again replays the steps and doesn't
    // start a second update.
    camera.updateFirmware(firmwareFile, true, tell, ...microphone).then(
      () => {
        // The closing 100 is sent once the update has resolved, whatever number the camera
        // reported last.
        progress$.next({ progress: 100, requirePostInstallAction: false });
        progress$.complete();
      },
      (error: unknown) => {
        this.logging.error(UPDATE_SOURCE, 'updateFirmware', 'error occured', messageOf(error));
        // Ends the stream with the original error, which a late subscriber gets too, after the
        // steps before it.
        progress$.error(error);
      },
    );
    return progress$.asObservable();
  }

  private camera(id: string): CameraApiDevice {
    const camera = this.getDeviceType(id);
    if (!camera) throw new Error(`no device found with id ${id}`);
    return camera;
  }
}

/**
 * True only when the camera has a microphone option, the caller chose one, and the two values
 * differ: on to off counts, on to on doesn't.
 */
function switchesMicrophone(
  { firmwareUpdateOptions }: CameraApiDevice,
  chosen: readonly FirmwareUpdateOption[],
): boolean {
  const isMicrophone = ({ guid }: { guid: string }) => guid === enumFirmwareOptionGUIDS.MICROPHONE;
  const now = firmwareUpdateOptions?.find(isMicrophone);
  const wanted = chosen.find(isMicrophone);
  return now !== undefined && wanted !== undefined && now.value !== wanted.value;
}

/** Pages send what stands in a slider, which may be a text. */
function wholeNumber(value: number | string): number {
  // Cuts towards zero and ignores what follows the digits: '212.7' gives 212 and '-3.9' gives -3.
  const whole = parseInt(String(value), 10);
  // Reached by a text that doesn't start with a number, such as 'abc'; without this, NaN would be
  // sent to the camera.
  if (Number.isNaN(whole)) throw new Error(`"${value}" is no number`);
  return whole;
}
