import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { AppGeneralEvents, EventsDescriptor } from '@shared/events';
import { DevicesService } from '../devices/devices.service';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';

const pageOfContext = {
  [EventsDescriptor.ShowUpdatesPage]: '/updates',
  [EventsDescriptor.ShowPairingPage]: '/pairing',
  [EventsDescriptor.ShowHelpPage]: '/help',
  [EventsDescriptor.ShowFeedbackPage]: '/feedback',
  [EventsDescriptor.ShowSettingsPage]: '/settings',
} as const;

/** The pairing page has to listen before it is told with which dongle to search. */
const PAIRING_PAGE_MS = 100;

/** Leads the main window to the page that the tray, a notice or the dashboard has called it for. */
@Injectable({ providedIn: 'root' })
export class PageContextsService {
  private readonly devices = inject(DevicesService);
  private readonly router = inject(Router);

  constructor() {
    const ipc = inject(IpcWrapperService);
    for (const context of Object.keys(pageOfContext) as (keyof typeof pageOfContext)[])
      ipc.on(context, (deviceId?: string) => void this.show(pageOfContext[context], deviceId));
    ipc.on(AppGeneralEvents.ShowDevice, (deviceId) => void this.devices.openDevice(deviceId));
  }

  private async show(page: string, deviceId?: string): Promise<void> {
    await this.router.navigateByUrl(page);
    // The user may want to stay with unsaved edits.
    if (deviceId && this.router.url === '/pairing')
      setTimeout(() => this.searchWith(deviceId), PAIRING_PAGE_MS);
  }

  private searchWith(dongleId: string): void {
    const dongle = this.devices.getDevice(dongleId);
    if (dongle) this.devices.openPairingSearchModal(dongle);
  }
}
