import { type Signal, computed, inject, resource } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type SerializedDevice } from '@shared/models';
import { filter, merge } from 'rxjs';
import { reachableId } from './device-kinds';
import { DevicesService } from './devices.service';

/** Whether the camera composes its picture itself: then its controls can't be used. Call it in a constructor. */
export function followTiloraView(device: Signal<SerializedDevice>) {
  const devices = inject(DevicesService);
  const deviceId = computed(() => device().deviceId);
  const view = resource({
    params: () => reachableId(device()),
    loader: () => devices.checkIsTiloraViewEnabled(device()),
  });
  // The names of a device are told after every change of its settings, whichever window made it.
  merge(devices.deviceNamesUpdated, devices.deviceSettingsChanged)
    .pipe(
      filter((changed) => changed.deviceId === deviceId()),
      takeUntilDestroyed(),
    )
    .subscribe(() => view.reload());
  return {
    isEnabled: computed(() => view.hasValue() && view.value()),
    /** Nothing is known of this camera yet. */
    isAsked: computed(() => view.status() === 'loading'),
  };
}
