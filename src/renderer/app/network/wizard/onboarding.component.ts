import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type OnInit,
  inject,
  input,
  signal,
} from '@angular/core';
import { type SerializedDevice, enumWizardMode } from '@shared/models';
import { DevicesService } from '../../devices/devices.service';
import { LoggingService } from '../../logging.service';
import { KeyboardShortcutsService } from '../../shortcuts/keyboard-shortcuts.service';
import { OnboardingWizardComponent } from './onboarding-wizard.component';

/**
 * Starts the set-up wizard of a device that has one: when it hasn't run yet, and on Ctrl+Shift+W. It belongs to this one
 * device, so create it anew for another.
 */
@Component({
  selector: 'app-onboarding',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [OnboardingWizardComponent],
  template: `
    @for (run of runs(); track run) {
      @defer (on immediate) {
        <app-onboarding-wizard [device]="device()" (closed)="runs.set([])" />
      }
    }
  `,
})
export class OnboardingComponent implements OnInit {
  readonly device = input.required<SerializedDevice>();

  private readonly devices = inject(DevicesService);
  private readonly log = inject(LoggingService);
  /** None or one; each starts from the beginning. */
  protected readonly runs = signal<readonly object[]>([]);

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
      if (overrideFirstUse) await this.devices.setDeviceWizardMode(deviceId, enumWizardMode.FULL_WIZARD);
      else if (!(await this.devices.getDeviceFirstConnection(deviceId))) return;
      this.runs.set([{}]);
    } catch (error) {
      this.log.error('onboarding.component', 'runWizard', error);
    }
  }
}
