import { Injectable, computed, signal } from '@angular/core';

/** In which unit this window shows the size of rooms. */
@Injectable({ providedIn: 'root' })
export class MeasurementUnitService {
  readonly unit = signal('Meters');
  readonly short = computed(() => (this.unit() === 'Meters' ? 'm' : 'ft'));
}
