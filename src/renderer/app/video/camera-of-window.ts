import { type Signal, inject, signal } from '@angular/core';
import { WindowService } from '../window/window.service';

export interface WindowCamera {
  readonly deviceId: string;
  readonly deviceName: string;
}

/**
 * For a constructor: the camera for which this window was opened, with whatever else the window was given. It never
 * becomes another one. `begin` is called once it is known.
 */
export function cameraOfWindow<Camera extends WindowCamera>(
  begin?: (camera: Camera) => void,
): Signal<Camera | undefined> {
  const known = signal<Camera | undefined>(undefined);
  void inject(WindowService)
    .getPayloadAsync<Camera>()
    .then((camera) => {
      known.set(camera);
      begin?.(camera);
    });
  return known;
}
