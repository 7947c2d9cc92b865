import { type PushedOf } from '@shared/contract';
import { EventsDescriptor, ScheduledFirmwareEvents } from '@shared/events';
import { WindowType } from '@shared/models';
import { isDeepStrictEqual } from 'node:util';
import { combineLatest, distinctUntilChanged, startWith } from 'rxjs';
import { environment } from '../environments/environment';
import { isSignedBy } from '../services/updates/code-signature';
import { type BluetoothService } from '../services/bluetooth/bluetooth.service';
import { type HttpService } from '../services/cloud/http.service';
import { AppSettingsAndStorageController } from './app-settings-and-storage.controller';
import { ApplicationInstaller } from '../services/updates/application-installer';
import { applicationHandlers, type ApplicationServices } from './areas/application';
import { bluetoothHandlers } from './areas/bluetooth';
import {
  cameraHandlers,
  type CameraServices,
  subscribeToGuardRequests,
  subscribeToPreviewRequests,
} from './areas/cameras';
import { deviceHandlers, type DeviceServices } from './areas/devices';
import { networkHandlers, type NetworkServices } from './areas/network';
import { platformHandlers, type PlatformServices, subscribeToPageRequests } from './areas/platform';
import { roomBoundaryHandlers, type RoomBoundaryServices } from './areas/room-boundary';
import { supportHandlers, type SupportServices } from './areas/support';
import { updateHandlers, type UpdateServices } from './areas/updates';
import { subscribeToWindowRequests, windowHandlers } from './areas/windows';
import { mainAndTrayWindows, mainWindows } from '../services/windows/audience';
import { ChosenFiles } from './chosen-files';
import { type RendererSubscriptionManager } from './renderer-subscription-manager';

type AreaServices = ApplicationServices &
  CameraServices &
  DeviceServices &
  NetworkServices &
  PlatformServices &
  RoomBoundaryServices &
  SupportServices &
  UpdateServices;

export interface WindowEventsNeeds extends Omit<AreaServices, 'installer' | 'chosenFiles'> {
  subscriptions: RendererSubscriptionManager;
  bluetooth: BluetoothService;
  http: HttpService;
}

/** The service process's end of what pages ask, and of the news that no single service owns. */
export class WindowEventsService {
  private readonly appSettingsAndStorageController: AppSettingsAndStorageController;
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

  /** Called once, before the first window opens: no page may ask in vain. */
  subscribe(): void {
    const services = { ...this.services, ...this.ownServices() };
    subscribeToPageRequests(services);
    subscribeToWindowRequests(services.windows);
    subscribeToPreviewRequests(services);
    subscribeToGuardRequests(services);
    this.appSettingsAndStorageController.subscribe();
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

  private ownServices(): Pick<AreaServices, 'installer' | 'chosenFiles'> {
    const { updates, utility } = this.services;
    const installer = new ApplicationInstaller({
      whenFree: () => updates.whenFree(),
      download: (url, filePath) => updates.downloadFile(url, filePath),
      isTrusted: (file) => isSignedBy(environment.publisher, file),
      run: (file) => utility.executeExternalProgram(file),
    });
    return { installer, chosenFiles: new ChosenFiles() };
  }

  private followOnlineStatus(): void {
    const { packageConfiguration, http, windows } = this.services;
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
