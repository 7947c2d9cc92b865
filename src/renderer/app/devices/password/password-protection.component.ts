import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  effect,
  inject,
  input,
  signal,
} from '@angular/core';
import { FormsModule } from '@angular/forms';
import { type SerializedDevice } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { DevicesService } from '../devices.service';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { TextFieldComponent } from '../../controls/forms/text-field.component';

/** The dialog is open for this device; `answer` ends the checks that wait for it. */
interface OpenGate {
  readonly deviceId: string;
  readonly isLetThrough: Promise<boolean>;
  answer(isLetThrough: boolean): void;
}

type Entry = 'typing' | 'checking' | 'right' | 'refused' | 'failed';

const problems: Partial<Record<Entry, string>> = {
  refused: 'Password is incorrect',
  failed: 'The device did not answer. Check its connection and try again.',
};

/**
 * Lets users through to the settings of a protected device who know its password. A page has one gate for everything
 * that leads there.
 */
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
  protected readonly entry = signal<Entry>('typing');
  protected readonly problem = computed(() => problems[this.entry()]);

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
    if (deviceId !== this.device()?.deviceId) return false;
    // Whoever asks while the user is being asked gets the same answer.
    if (this.gate()?.deviceId !== deviceId) this.open(deviceId);
    return this.gate()!.isLetThrough;
  }

  protected async submit(): Promise<void> {
    const gate = this.gate();
    if (!gate || this.entry() === 'checking') return;
    this.entry.set('checking');
    const outcome = await this.compare(gate.deviceId);
    if (gate !== this.gate()) return; // cancelled meanwhile
    this.entry.set(outcome);
    if (outcome === 'right') this.close(true);
  }

  protected cancel(): void {
    this.close(false);
  }

  /** The message goes when the user turns to the field again. */
  protected onFocusEvent(): void {
    if (this.problem()) this.entry.set('typing');
  }

  private open(deviceId: string): void {
    this.cancel();
    this.password.set('');
    this.entry.set('typing');
    let answer!: OpenGate['answer'];
    const isLetThrough = new Promise<boolean>((resolve) => (answer = resolve));
    this.gate.set({ deviceId, isLetThrough, answer });
  }

  /** A device that fails or stays silent has refused nothing. */
  private async compare(deviceId: string): Promise<Entry> {
    try {
      const isRight = await this.devices.getDevicePasswordValidation(deviceId, this.password());
      return isRight ? 'right' : 'refused';
    } catch {
      return 'failed';
    }
  }

  private close(isLetThrough: boolean): void {
    this.gate()?.answer(isLetThrough);
    this.gate.set(undefined);
  }
}
