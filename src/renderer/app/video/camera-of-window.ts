import { type Signal, inject, signal } from '@angular/core';
import { WindowService } from '../window/window.service';

export interface WindowCamera {
  readonly deviceId: string;
  readonly deviceName: string;
}

/** For a constructor: the camera for which this window was opened. */
export function cameraOfWindow(): Signal<WindowCamera | undefined> {
  const camera = signal<WindowCamera | undefined>(undefined);
  void inject(WindowService)
    .getPayloadAsync<Partial<WindowCamera>>()
    .then(({ deviceId = '', deviceName = '' }) => camera.set({ deviceId, deviceName }));
  return camera;
}
