/*
 * Connects the services with the pages in both directions. The constructor starts what goes out
 * unasked: online status, update state and schedules are passed to windows as their streams give
 * them, and a detached device has its windows closed. subscribe then opens the way in, by
 * registering the handlers of the areas on one shared RendererSubscriptionManager. The last online
 * status is kept, for main windows that become ready after it was sent.
 */
import { type PushedOf } from '@shared/contract';
import { EventsDescriptor, ScheduledFirmwareEvents } from '@shared/events';
import { WindowType } from '@shared/models';
import { isDeepStrictEqual } from 'node:util';
import { combineLatest, distinctUntilChanged, startWith } from 'rxjs';
import { type BluetoothService } from '../services/bluetooth/bluetooth.service';
import { type HttpService } from '../services/cloud/http.service';
import { AppSettingsAndStorageController } from './app-settings-and-storage.controller';
import { applicationHandlers, type ApplicationServices } from './areas/application';
import { bluetoothHandlers } from './areas/bluetooth';
import { cameraHandlers, type CameraServices } from './areas/cameras';
import { deviceHandlers, type DeviceServices } from './areas/devices';
import { networkHandlers, type NetworkServices } from './areas/network';
import { platformHandlers, type PlatformServices } from './areas/platform';
import { roomBoundaryHandlers, type RoomBoundaryServices } from './areas/room-boundary';
import { supportHandlers, type SupportServices } from './areas/support';
import { updateHandlers, type UpdateServices } from './areas/updates';
import { windowHandlers } from './areas/windows';
import { mainAndTrayWindows, mainWindows } from '../services/windows/audience';
import { type RendererSubscriptionManager } from './renderer-subscription-manager';

/**
 * The areas state their own needs, and the intersection makes one object meet them together, so
 * the same services can be passed whole to the handler functions below.
 */
type AreaServices = ApplicationServices &
  CameraServices &
  DeviceServices &
  NetworkServices &
  PlatformServices &
  RoomBoundaryServices &
  SupportServices &
  UpdateServices;

export interface WindowEventsNeeds extends AreaServices {
  subscriptions: RendererSubscriptionManager;
  bluetooth: BluetoothService;
  http: HttpService;
}

/** The service process's end of what pages ask, and of the news that no single service owns. */
export class WindowEventsService {
  private readonly appSettingsAndStorageController: AppSettingsAndStorageController;
  /**
   * Undefined until http.onlineStatus gives its first value; up to then a window that becomes
   * ready is sent nothing.
   */
  private onlineStatus?: PushedOf<EventsDescriptor.OnlineStatus>;

  constructor(private readonly services: WindowEventsNeeds) {
    const { subscriptions, windows, appSettings, tray, scheduler } = services;
    this.appSettingsAndStorageController = new AppSettingsAndStorageController(
      subscriptions,
      windows,
      appSettings,
      tray,
      scheduler,
    );
    services.devices.deviceDetachEvent.subscribe((deviceId) =>
      windows.closeWindows({ payloadMatch: [{ deviceId }] }),
    );
    this.followOnlineStatus();
    this.followUpdates();
  }

  /** Called once, before the first page can ask: none may ask in vain. */
  subscribe(): void {
    const { services } = this;
    this.appSettingsAndStorageController.subscribe();
    // Electron takes one request handler for a channel and throws on a second, so no request may
    // stand in two of these tables, and a second call of subscribe would fail.
    services.subscriptions
      .register(platformHandlers(services))
      .register(windowHandlers(services))
      .register(applicationHandlers(services))
      .register(deviceHandlers(services))
      .register(roomBoundaryHandlers(services))
      .register(updateHandlers(services))
      .register(networkHandlers(services))
      .register(bluetoothHandlers(services))
      .register(supportHandlers(services))
      .register(cameraHandlers(services));
  }

  private followOnlineStatus(): void {
    const { packageConfiguration, http, windows } = this.services;
    // combineLatest is silent until each source has given a value. The two assumed values let the
    // first online status go out at once: true from http gives [true, true, false], in the order
    // of the sources here. Each round makes a new array, so the comparison has to look at the
    // contents.
    combineLatest([
      packageConfiguration.isPackageTokenValid.pipe(startWith(true)),
      http.onlineStatus,
      packageConfiguration.isConfigServerError.pipe(startWith(false)),
    ])
      .pipe(distinctUntilChanged((before, now) => isDeepStrictEqual(before, now))) // each answer of a server says that it is there
      .subscribe((status) => {
        this.onlineStatus = status;
        windows.messageWindows(mainWindows, EventsDescriptor.OnlineStatus, ...status);
      });
    // For a window that opens later the next change may be hours away.
    windows.pageReady$.subscribe((window) => {
      if (window.type === WindowType.Main && this.onlineStatus)
        window.message(EventsDescriptor.OnlineStatus, ...this.onlineStatus);
    });
  }

  private followUpdates(): void {
    const { updates, scheduler, windows } = this.services;
    // Unlike the online status, the update news is passed on as it comes and not repeated here for
    // a window that opens later.
    updates.updateState$.subscribe((state) =>
      windows.messageWindows(mainAndTrayWindows, ScheduledFirmwareEvents.UpdatedState, state),
    );
    scheduler.scheduled$.subscribe((schedules) =>
      windows.messageWindows(mainAndTrayWindows, ScheduledFirmwareEvents.Updated, schedules),
    );
    scheduler.unableToUpdateDevices$.subscribe((devices) =>
      windows.messageWindows(mainWindows, ScheduledFirmwareEvents.UpdateUnableToUpdateDevices, devices),
    );
  }
}
