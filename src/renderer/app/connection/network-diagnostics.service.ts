import { Injectable, inject } from '@angular/core';
import { DesktopBridgeService } from '../window/desktop-bridge.service';
import { UpdatesService } from '../updates/updates.service';

@Injectable({ providedIn: 'root' })
export class NetworkDiagnosticsService {
  private readonly updates = inject(UpdatesService);
  readonly onlineStatus = inject(DesktopBridgeService).onlineStatus;

  /** Any question to the cloud tells whether it can be reached again. */
  retryOndrixConnection(): Promise<void> {
    return this.updates.checkCloudForUpdate();
  }
}
