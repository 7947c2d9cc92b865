import { inject, signal } from '@angular/core';
import { type SerializedDevice, WindowType } from '@shared/models';
import { LoggingService } from '../window/logging.service';
import { WindowService } from '../window/window.service';
import { displayName } from './device-name';

/**
 * Opens windows that serve one device, such as the equalizer; call it in a constructor. `opening` tells which one is
 * on its way. The device's window is shown again if it is open.
 */
export function injectDeviceWindows(restMs = 0) {
  const windows = inject(WindowService);
  const log = inject(LoggingService);
  const opening = signal<WindowType | undefined>(undefined);

  return {
    opening: opening.asReadonly(),
    async open(type: WindowType, device: SerializedDevice): Promise<void> {
      const { deviceId } = device;
      // By the product's name a camera's picture is found.
      const deviceName = type === WindowType.MusicEqualizer ? displayName(device) : device.deviceName;
      opening.set(type);
      try {
        await windows.openWindow(type, true, false, { deviceId, deviceName });
      } catch (error) {
        log.error('device-window', `open ${type}`, error);
      }
      setTimeout(() => opening.update((latest) => (latest === type ? undefined : latest)), restMs);
    },
  };
}
