/*
 * Reads and writes single settings records over IPC. Writing first reads the stored record, so
 * that only its value is replaced, and reports success as a boolean instead of throwing; reading
 * passes a failure on to the caller.
 */
import { Injectable, inject } from '@angular/core';
import { EventsDescriptor } from '@shared/events';
import { type MorvaAppSetting, type rendererAccessibleStorageKeys } from '@shared/models';
import { IpcWrapperService } from './channels/ipc-wrapper.service';
import { LoggingService } from './logging.service';

/** The few entries of the settings file that pages keep for themselves. */
@Injectable({ providedIn: 'root' })
export class StorageService {
  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);

  getStorageItem(key: rendererAccessibleStorageKeys): Promise<MorvaAppSetting | undefined> {
    return this.ipc.invoke(EventsDescriptor.GetRendererAccessibleStorageItem, { key });
  }

  async setStorageItem(
    key: rendererAccessibleStorageKeys,
    value: MorvaAppSetting['value'],
  ): Promise<boolean> {
    try {
      // With { value: true, locked: true } stored, writing false sends { value: false, locked:
      // true }. The new value has to come after the spread, or the stored one would win.
      const stored = (await this.getStorageItem(key)) ?? { key, locked: false };
      await this.ipc.invoke(EventsDescriptor.SetRendererAccessibleStorageItem, {
        key,
        value: { ...stored, value },
      });
      return true;
    } catch (error) {
      this.log.error('Error setting storage key', error);
      return false;
    }
  }
}
