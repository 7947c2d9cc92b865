import { ChangeDetectionStrategy, Component, DestroyRef, effect, inject, input, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { type SerializedDevice } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { DevicesService } from '../devices.service';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { TextFieldComponent } from '../../controls/forms/text-field.component';

/** The dialog is open for this device; `answer` ends the check that opened it. */
interface OpenGate {
  readonly deviceId: string;
  answer(isLetThrough: boolean): void;
}

/** Lets users through to the settings of a protected device who know its password. */
@Component({
  selector: 'password-protection',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, ButtonComponent, FormsModule, IconComponent, TextFieldComponent],
  templateUrl: './password-protection.component.html',
  styles: `
    p {
      margin-bottom: var(--space-4);
    }
  `,
})
export class PasswordProtectionComponent {
  readonly device = input<SerializedDevice>();

  private readonly devices = inject(DevicesService);
  protected readonly gate = signal<OpenGate | undefined>(undefined);
  protected readonly password = signal('');
  protected readonly state = signal<'typing' | 'checking' | 'refused'>('typing');

  constructor() {
    effect(() => {
      if (this.gate() && this.gate()?.deviceId !== this.device()?.deviceId) this.cancel();
    });
    inject(DestroyRef).onDestroy(() => this.cancel());
  }

  /** Whether the user may see the settings. Fails when that can't be found out. */
  async check(): Promise<boolean> {
    const deviceId = this.device()?.deviceId;
    if (!deviceId) throw new Error('There is no device to ask');
    if (!(await this.devices.getDevicePasswordProtection(deviceId))) return true;
    this.cancel(); // an earlier check that is still open
    this.password.set('');
    this.state.set('typing');
    return new Promise((answer) => this.gate.set({ deviceId, answer }));
  }

  protected async submit(): Promise<void> {
    const gate = this.gate();
    if (!gate || this.state() === 'checking') return;
    this.state.set('checking');
    const isRight = await this.devices
      .getDevicePasswordValidation(gate.deviceId, this.password())
      .catch(() => false);
    if (gate !== this.gate()) return; // cancelled meanwhile
    if (isRight) this.close(true);
    else this.state.set('refused');
  }

  protected cancel(): void {
    this.close(false);
  }

  /** The message goes when the user turns to the field again. */
  protected onFocusEvent(): void {
    if (this.state() === 'refused') this.state.set('typing');
  }

  private close(isLetThrough: boolean): void {
    this.gate()?.answer(isLetThrough);
    this.gate.set(undefined);
  }
}
