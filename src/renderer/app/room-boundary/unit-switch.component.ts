/*
 * Lets the user switch between feet and metres. The toggle starts with the unit held by
 * `MeasurementUnitService` and writes each change straight back to it, so no copy is kept here and
 * no event goes to the parent.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ToggleButtonTextComponent } from '../controls/forms/toggle-button-text.component';
import { MeasurementUnitService } from './measurement-unit.service';

@Component({
  selector: 'app-unit-switch',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ToggleButtonTextComponent],
  template: `
    <app-toggle-button-text
      dataLeft="Feet"
      dataRight="Meters"
      label="Unit"
      [startWith]="units.unit()"
      [disabled]="disabled()"
      (onToggleChange)="units.unit.set($event)"
    />
  `,
})
export class UnitSwitchComponent {
  readonly disabled = input(false);
  protected readonly units = inject(MeasurementUnitService);
}
