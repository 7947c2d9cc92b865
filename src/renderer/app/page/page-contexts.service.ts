/*
 * Turns events from the IPC channel into navigation. All listeners are registered in the
 * constructor, so the service has to be injected once before the first event comes.
 */
import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { AppGeneralEvents, EventsDescriptor } from '@shared/events';
import { DevicesService } from '../devices/devices.service';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';

/**
 * These events need no more than an address. The ones that carry an id are handled by themselves
 * in the constructor.
 */
const pageOfContext = {
  [EventsDescriptor.ShowUpdatesPage]: '/updates',
  [EventsDescriptor.ShowHelpPage]: '/help',
  [EventsDescriptor.ShowFeedbackPage]: '/feedback',
  [EventsDescriptor.ShowSettingsPage]: '/settings',
} as const;

/** Leads the main window to the page that the tray, a notice or the dashboard has called it for. */
@Injectable({ providedIn: 'root' })
export class PageContextsService {
  constructor() {
    const ipc = inject(IpcWrapperService);
    const devices = inject(DevicesService);
    const router = inject(Router);
    for (const context of Object.keys(pageOfContext) as (keyof typeof pageOfContext)[])
      ipc.on(context, () => void router.navigateByUrl(pageOfContext[context]));
    // An id goes to the devices service instead of the router, as it also decides which device or
    // dongle the page is about.
    ipc.on(EventsDescriptor.ShowPairingPage, (dongleId) => void devices.openPairing(dongleId));
    ipc.on(AppGeneralEvents.ShowDevice, (deviceId) => void devices.openDevice(deviceId));
  }
}
