/*
 * Loads the camera API, listens to its events and passes them on in the program's own terms.
 * Attach, detach and streaming changes leave through eventEmitter, while people counts go through
 * one counter per camera and then straight to the windows and the analytics. startDetection sets
 * all this going and waits for it a limited time. Whether people are counted is decided once the
 * API is there, and again whenever the application settings change.
 */
import {
  appSettingKeys,
  enumAnalyticsLoggingLevel,
  PallexFeatureToggles,
  type StreamingStatus,
} from '@shared/models';
import { EventEmitter } from 'node:events';
import { type CameraApi, type CameraApiDevice } from 'vidoraapi';
import { type Clock, systemClock, within } from '../../helpers/time';
import { type DeviceEventsSender } from '../windows/device-events-sender';
import { type UvcDeviceSource } from '../devices/uvc-device';
import { type AppSettingsService } from '../settings/app-settings.service';
import { type FeatureToggleService } from '../settings/feature-toggle.service';
import { type LoggingService } from '../logging/logging.service';
import { type StreamingLogging } from '../analytics/streaming-logging';
import { PeopleCounter } from './people-counter';

const SOURCE = 'VideoPluginService';
const DISCOVERY_MS = 4_000;

/** The rest of the program starts without cameras that take longer; they still come when the API answers. */
const API_PATIENCE_MS = 5_000;

/** A camera under the id that the whole program knows it by: its path. */
export type AttachedCamera = CameraApiDevice & UvcDeviceSource;

interface CameraEvents {
  'video-attach': [camera: AttachedCamera];
  'video-detach': [devicePath: string];
  onStreamingStatusUpdate: [devicePath: string, status: StreamingStatus];
}

/** Finds the cameras that the camera API serves, and tells the program what happens to them. */
export class VideoPluginService {
  readonly eventEmitter = new EventEmitter<CameraEvents>();
  /**
   * By device path. An entry is made at the first count of a camera and removed when the camera is
   * detached.
   */
  private readonly counters = new Map<string, PeopleCounter>();
  private readonly timeToWait: number;

  constructor(
    private readonly logging: Pick<LoggingService, 'info' | 'warn' | 'error'>,
    private readonly streamingLogging: Pick<StreamingLogging, 'log'>,
    private readonly deviceEvents: Pick<DeviceEventsSender, 'deviceStreamingUpdated'>,
    private readonly features: Pick<FeatureToggleService, 'isFeatureEnabled'>,
    private readonly appSettings: Pick<AppSettingsService, 'getSetting' | 'onApplicationSettingsUpdated'>,
    private readonly clock: Clock = systemClock,
  ) {
    // Read once, so counters made later use the interval that was set when the service was built.
    this.timeToWait = Number(appSettings.getSetting(appSettingKeys.KEY_PEOPLE_COUNT_INTERVAL).value);
  }

  /** Never fails: without cameras the program goes on. */
  async startDetection(): Promise<void> {
    // Running out of patience ends the waiting but not the detection, which can still finish
    // later. A detection that failed counts as done here, because it has caught and logged its own
    // error; the warning is for silence alone.
    const isDone = await within(API_PATIENCE_MS, this.detectVidoraDevices(), this.clock);
    if (!isDone) this.logging.warn(SOURCE, 'startDetection', 'the camera API does not answer');
  }

  private async detectVidoraDevices(): Promise<void> {
    try {
      const { createCameraApi } = await import('vidoraapi'); // one that can't be loaded costs the cameras only
      const api = await createCameraApi({ discoverIntervalMs: DISCOVERY_MS });
      // Listening comes before the next await, so that cameras attached while the people count is
      // being switched are not missed.
      this.listenTo(api);
      await this.switchPeopleCount(api);
      // Nobody waits for the promise, which is why onSettingsUpdated has to catch its own
      // failures.
      this.appSettings.onApplicationSettingsUpdated.subscribe(() => void this.onSettingsUpdated(api));
    } catch (error) {
      this.logging.error(SOURCE, 'createCameraApi failed', error);
    }
  }

  private listenTo(api: CameraApi): void {
    api.on('attach', (camera) => this.onAttach(camera));
    api.on('detach', (camera) => this.onDetach(camera));
    // These bring the object that came with the attach, and was given its id then.
    api.on('onStreamingStatusUpdate', (camera, isStreaming) =>
      this.onStreaming(camera as AttachedCamera, isStreaming),
    );
    // An update without a count is added as undefined and not dropped; the counter can report it
    // as such.
    api.on('onPeopleCountUpdate', (camera, count) =>
      this.counterOf(camera as AttachedCamera).add(count?.rawCount),
    );
  }

  private onAttach(camera: CameraApiDevice): void {
    const { name, devicePath } = camera;
    this.logging.info('morva-video-plugin', 'video device attached', name, devicePath);
    // The id is set on the API's own object before anybody hears of the camera, so listeners can
    // rely on it.
    this.eventEmitter.emit('video-attach', assignDeviceId(camera));
  }

  private onDetach({ name, devicePath }: CameraApiDevice): void {
    this.logging.info('morva-video-plugin', 'video device detached', name, devicePath);
    // A camera that never sent a count has no counter. Dropping the entry lets a camera that comes
    // back at the same path start without old counts.
    this.counters.get(devicePath)?.stop();
    this.counters.delete(devicePath);
    this.eventEmitter.emit('video-detach', devicePath);
  }

  private onStreaming(camera: AttachedCamera, isStreaming: boolean): void {
    const { devicePath } = camera;
    this.logging.info('onStreamingStatusUpdate', devicePath, isStreaming ? 'STREAMING' : 'IDLE');
    // The analytics are not awaited, so the listeners below hear of the change without delay.
    void this.streamingLogging.log(camera, isStreaming);
    this.eventEmitter.emit('onStreamingStatusUpdate', devicePath, { isStreaming });
  }

  private counterOf(camera: AttachedCamera): PeopleCounter {
    const { devicePath } = camera;
    // The callback keeps the camera object that came with the first count, and it is used for
    // later reports of this counter too.
    const counter =
      this.counters.get(devicePath) ??
      new PeopleCounter(this.clock, this.timeToWait, (median) => this.reportPeople(camera, median));
    this.counters.set(devicePath, counter);
    return counter;
  }

  private reportPeople(camera: AttachedCamera, peopleCount: number | undefined): void {
    // The streaming state is read at the time of the report, not when the counts came in.
    const { devicePath, streaming: isStreaming } = camera;
    this.deviceEvents.deviceStreamingUpdated(devicePath, { isStreaming, peopleCount });
    void this.streamingLogging.log(camera, isStreaming, peopleCount);
  }

  private async onSettingsUpdated(api: CameraApi): Promise<void> {
    try {
      await this.switchPeopleCount(api);
    } catch (error) {
      this.logging.warn(SOURCE, 'applicationSettingsUpdated event failed', error);
    }
  }

  private async switchPeopleCount(api: CameraApi): Promise<void> {
    const isFeatureOn = await this.features.isFeatureEnabled(PallexFeatureToggles.COLLECT_PEOPLECOUNT);
    const level = this.appSettings.getSetting(appSettingKeys.KEY_ANALYTICS_LOGGING_LEVEL).value;
    // Also called with false, which is how a change of settings turns counting off again. With the
    // feature on and the level "Basic" the result is false. The level is read after the wait for
    // the feature, so it is the current one.
    await api.enablePeopleCount(isFeatureOn && level === enumAnalyticsLoggingLevel.FULL);
  }
}

/**
 * Changes the given object and returns the same one. A copy would leave the object that later
 * events bring without its id.
 */
const assignDeviceId = (camera: CameraApiDevice): AttachedCamera =>
  Object.assign(camera, { deviceID: camera.devicePath }) as AttachedCamera;
