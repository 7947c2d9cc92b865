import { ChangeDetectionStrategy, Component, computed, input, output, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { DeviceSettingCustomControl, enumSettingVisibility } from '@shared/models';
import { ButtonComponent } from '../../../controls/button/button.component';
import { FormSelectComponent } from '../../../controls/forms/form-select.component';
import { type SettingRow } from '../model/device-settings';
import { type SettingValue } from '../model/setting-value';

/** The control of a device's own row, by its kind. Kinds without one are rows to read. */
@Component({
  selector: 'app-setting-control',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, FormSelectComponent, FormsModule],
  templateUrl: './setting-control.component.html',
  styleUrl: './setting-control.component.css',
})
export class SettingControlComponent {
  readonly row = input.required<SettingRow>();
  readonly nameId = input.required<string>();
  readonly isPasswordCreated = input(false);
  /** What the button opens is on its way. */
  readonly isBusy = input(false);
  readonly edited = output<SettingValue>();
  readonly pressed = output<void>();
  readonly linkOpened = output<string>();

  protected readonly Kind = DeviceSettingCustomControl;
  protected readonly setting = computed(() => this.row().setting);
  protected readonly id = computed(() => `${this.setting().groupName}${this.setting().guid}`);

  /** While the user types, the field holds what was typed, not what was made of it. */
  private readonly typed = signal<string | undefined>(undefined);
  protected readonly text = computed(
    () => this.typed() ?? this.row().refused?.text ?? String(this.row().value ?? '').trim(),
  );

  /** The options come as "On, Off" or as "Off, On"; texts other than these follow the second order. */
  private readonly switchOptions = computed(() => {
    const [first, second] = this.setting().listKeyValue ?? [];
    return first?.value === 'On' ? { on: first, off: second } : { on: second, off: first };
  });
  protected readonly isOn = computed(() => this.row().value === this.switchOptions().on?.key);
  protected readonly buttonText = computed(() => {
    if (this.setting().customCntrlType !== DeviceSettingCustomControl.PasswordTextBox)
      return this.setting().btnText ?? 'Edit';
    return this.isPasswordCreated() ? 'Manage' : 'Create';
  });
  protected readonly isDropdownDisabled = computed(
    () => this.row().isDisabled || this.setting().visibility === enumSettingVisibility.DISABLED,
  );

  protected onTyped(text: string): void {
    this.typed.set(text);
    this.edited.emit(text);
  }

  protected onTypingEnds(): void {
    this.typed.set(undefined);
  }

  /** The switch itself tells how it stands: the next click may come before the row has changed. */
  protected onToggled(isOn: boolean): void {
    const { on, off } = this.switchOptions();
    if (on && off) this.edited.emit(isOn ? on.key : off.key);
  }
}
