import { NgComponentOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type OnInit,
  type Type,
  inject,
  input,
  signal,
} from '@angular/core';
import { type SerializedDevice, enumWizardMode } from '@shared/models';
import { DevicesService } from '../../devices/devices.service';
import { type PasswordProtectionComponent } from '../../devices/password/password-protection.component';
import { LoggingService } from '../../window/logging.service';
import { KeyboardShortcutsService } from '../../window/keyboard-shortcuts.service';

/**
 * Starts the set-up wizard of a device that has one: when it hasn't run yet, and on Ctrl+Shift+W. It belongs to this one
 * device, so create it anew for another.
 */
@Component({
  selector: 'app-onboarding',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [NgComponentOutlet],
  template: `
    @for (run of runs(); track run) {
      <ng-container
        [ngComponentOutlet]="run.wizard"
        [ngComponentOutletInputs]="{ device: device(), close }"
      />
    }
  `,
})
export class OnboardingComponent implements OnInit {
  readonly device = input.required<SerializedDevice>();
  readonly gate = input.required<PasswordProtectionComponent>();

  private readonly devices = inject(DevicesService);
  private readonly log = inject(LoggingService);
  /** None or one; each starts from the beginning. */
  protected readonly runs = signal<readonly { wizard: Type<unknown> }[]>([]);
  protected readonly close = () => this.runs.set([]);

  constructor() {
    const start = () => void this.runWizard(true);
    inject(KeyboardShortcutsService).add('ctrl+shift+w', start, inject(DestroyRef));
  }

  ngOnInit(): void {
    void this.runWizard(false);
  }

  private async runWizard(overrideFirstUse: boolean): Promise<void> {
    const { deviceId } = this.device();
    try {
      if (!(await this.devices.getDeviceOnboardingSupport(deviceId))) return;
      if (!overrideFirstUse && !(await this.devices.getDeviceFirstConnection(deviceId))) return;
      // It changes what the password guards, also on a device that somebody has protected before its first set-up.
      if (!(await this.gate().check())) return;
      if (overrideFirstUse) await this.devices.setDeviceWizardMode(deviceId, enumWizardMode.FULL_WIZARD);
      const { OnboardingWizardComponent } = await import('./onboarding-wizard.component');
      this.runs.set([{ wizard: OnboardingWizardComponent }]);
    } catch (error) {
      this.log.error('onboarding.component', 'runWizard', error);
    }
  }
}
