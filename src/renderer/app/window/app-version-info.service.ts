/*
 * Asks the service process for the version information and hands on the first argument of the
 * answer; a failed question rejects the promise.
 */
import { Injectable, inject } from '@angular/core';
import { AppGeneralEvents } from '@shared/events';
import { type AppVersionInfo } from '@shared/models';
import { IpcWrapperService } from './channels/ipc-wrapper.service';

@Injectable({ providedIn: 'root' })
export class AppVersionInfoService {
  private readonly ipc = inject(IpcWrapperService);

  async getGetVersionInfo(): Promise<AppVersionInfo> {
    const [versions] = await this.ipc.ask(AppGeneralEvents.GetAppVersionInfo);
    return versions;
  }
}
