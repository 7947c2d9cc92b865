/*
 * Shows the address of the service that manages a device and lets the user change it, provided the
 * device is online. Opening asks the facade for the stored and the proposed address, then looks
 * for a connection by cable and by Wi-Fi, and the result decides which dialog appears. Editing is
 * left to app-ondrix-steps, which reports each attempt through the OnboardingHost contract. Only
 * an attempt that succeeds is passed on to the settings.
 */
import { ChangeDetectionStrategy, Component, forwardRef, inject, signal } from '@angular/core';
import { deviceSettingGuids, enumNetworkInterface } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { OpenSettings } from '../../devices/settings/dialogs/setting-dialogs';
import { LoggingService } from '../../window/logging.service';
import { OnboardingWizardFacade, isOnline } from '../onboarding-wizard.facade';
import { OndrixStepsComponent } from './ondrix-steps.component';
import { OnboardingDialogComponent, OnboardingHost } from './onboarding-dialog.component';
import { OnboardingWaitComponent } from './onboarding-wait.component';

/**
 * 'opening' and 'failed' have no case of their own in the template: both fall to the waiting
 * dialog, which tells them apart by hasFailed.
 */
type Step = 'opening' | 'failed' | 'NetworkRequired' | 'OndrixConnection' | 'EditOndrix';

/** Which service manages the device, in its settings, and the way to another. */
@Component({
  selector: 'app-modal-ondrix-url-settings',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, OnboardingDialogComponent, OnboardingWaitComponent, OndrixStepsComponent],
  template: `
    @let current = step();
    @switch (current) {
      @case ('NetworkRequired') {
        <app-onboarding-dialog headerTitle="Network connection required">
          <p>Configuring the Morva Ondrix URL or Proxy requires a network connection.</p>
          <button slot="footer" type="button" appButton="primary" cdkFocusInitial (click)="onCancel()">
            Close
          </button>
        </app-onboarding-dialog>
      }
      @case ('OndrixConnection') {
        <app-onboarding-dialog headerTitle="Morva Ondrix">
          <p>
            Morva Ondrix URL: <span class="selectable">{{ ondrixUrl() }}</span>
          </p>
          <ng-container slot="footer">
            <button type="button" appButton cdkFocusInitial (click)="onCancel()">Close</button>
            <button type="button" appButton="primary" (click)="step.set('EditOndrix')">Edit</button>
          </ng-container>
        </app-onboarding-dialog>
      }
      @case ('EditOndrix') {
        <app-ondrix-steps
          [ondrixUrl]="ondrixUrl()"
          [backText]="isFirstTime() ? 'Cancel' : 'Back'"
          (back)="isFirstTime() ? onCancel() : open()"
          (done)="onCancel()"
        />
      }
      @default {
        <app-onboarding-wait headerTitle="Morva Ondrix" [hasFailed]="current === 'failed'" />
      }
    }
  `,
  styles: `
    .selectable {
      overflow-wrap: anywhere;
    }
  `,
  providers: [{ provide: OnboardingHost, useExisting: forwardRef(() => ModalOndrixUrlSettingsComponent) }],
})
export class ModalOndrixUrlSettingsComponent implements OnboardingHost {
  private readonly settings = inject(OpenSettings);
  private readonly log = inject(LoggingService);

  readonly facade = new OnboardingWizardFacade(this.settings.device);
  /**
   * Part of the host's contract. Nothing in this class sets it, as onCancel closes the dialog at
   * once and has nothing to wait for.
   */
  readonly isCancelling = signal(false);

  protected readonly step = signal<Step>('opening');
  /**
   * The proposed address, which is shown in the dialog and is also what the form begins with.
   */
  protected readonly ondrixUrl = signal('');
  /**
   * True as long as no stored address is known. The way back from the form then closes the dialog,
   * as there is no earlier view to return to.
   */
  protected readonly isFirstTime = signal(true);

  constructor() {
    void this.open();
  }

  /**
   * The buttons that close, the close icon and the finished steps all end here, and no question is
   * asked.
   */
  onCancel(): void {
    this.settings.closeDialog();
  }

  onAttempted(isConnected: boolean): void {
    // A failed attempt leaves the settings as they are; a successful one also marks remote
    // management as on.
    if (!isConnected) return;
    this.settings.addSaved('Morva Ondrix URL and Proxy');
    this.settings.deviceHas([{ guid: deviceSettingGuids.ONDRIX_MANAGEMENT, currValue: 1 }]);
  }

  protected async open(): Promise<void> {
    // Matters when the user comes back from the form: the waiting dialog replaces it while the
    // address is read again.
    this.step.set('opening');
    try {
      this.step.set(await this.chooseStep());
    } catch (error) {
      this.log.error('modal-ondrix-url-settings.component', 'open', error);
      // An error in any of the requests ends here, so callers need not handle a rejection.
      this.step.set('failed');
    }
  }

  private async chooseStep(): Promise<Step> {
    const { stored, proposed } = await this.facade.prepareOndrixUrl();
    // Both values are set before the step that uses them is returned, so the form never begins
    // with those of an earlier opening.
    this.ondrixUrl.set(proposed);
    this.isFirstTime.set(!stored);
    // Wi-Fi is asked only if the cable isn't online. So the last interface given to the facade is
    // the one in use, and the form's advice after a failure depends on the facade's connection
    // type.
    const isConnected =
      isOnline(await this.facade.setConnectionType(enumNetworkInterface.ETHERNET)) ||
      isOnline(await this.facade.setConnectionType(enumNetworkInterface.WLAN));
    // Comes before the look at the stored address: without a network even a device that has one
    // gets only the hint.
    if (!isConnected) return 'NetworkRequired';
    return stored ? 'OndrixConnection' : 'EditOndrix';
  }
}
