import { Injectable } from '@angular/core';
import { EventsDescriptor } from '@shared/events';
import { ReplaySubject } from 'rxjs';
import { ChannelRequests } from '../window/channels/channel-requests';

export type OnlineStatus = 'online' | 'offline' | 'server-error' | 'invalid-package';

/** The program's connection to the management service, and what that service has set up here. */
@Injectable({ providedIn: 'root' })
export class ConnectionService extends ChannelRequests {
  /** The last state at once, then every message about it. Only the main window is told. */
  readonly onlineStatus = new ReplaySubject<OnlineStatus>(1);

  readonly getPackageId = this.invoking(EventsDescriptor.GetPackageId);
  readonly getOndrixUrl = this.invoking(EventsDescriptor.GetOndrixUrl);
  readonly getIsOndrixManaged = this.invoking(EventsDescriptor.GetIsOndrixManaged);

  constructor() {
    super();
    this.ipc.on(EventsDescriptor.OnlineStatus, (isValidPackage, isOnline, isConfigServerError = false) =>
      this.onlineStatus.next(onlineStatus(isValidPackage, isOnline, isConfigServerError)),
    );
  }

  /** Where devices of this organisation find their network configuration; empty while the package isn't known. */
  async getLegacyOndrixConfigPath(): Promise<string> {
    const [url, packageId] = await Promise.all([this.getOndrixUrl(), this.getPackageId()]);
    return url && packageId ? `${url}/api/ondrix/network/${packageId}` : '';
  }
}

function onlineStatus(
  isValidPackage: boolean,
  isOnline: boolean,
  isConfigServerError: boolean,
): OnlineStatus {
  if (!isValidPackage) return 'invalid-package';
  if (isConfigServerError) return 'server-error';
  return isOnline ? 'online' : 'offline';
}
