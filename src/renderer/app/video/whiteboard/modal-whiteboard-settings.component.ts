/*
 * Shows the whiteboard setup in a large dialog for the device whose settings are open. The setup
 * reports its end once through `closed`, and the outcome is passed on to the toasts and the
 * settings before the dialog goes. Meanwhile `protectEdits` can ask for the device and whether the
 * setup holds edits.
 */
import { ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { protectEdits } from '../../devices/protect-edits';
import { OpenSettings } from '../../devices/settings/dialogs/setting-dialogs';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { ToastService } from '../../controls/toasts/toast.service';
import { WhiteboardComponent, type WhiteboardSetupEnd } from './whiteboard.component';

/** Sets up a camera's whiteboard from its settings. */
@Component({
  selector: 'modal-whiteboard-settings',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, WhiteboardComponent],
  template: `
    <bootstrap-modal size="large" [isOpen]="true" [showFooter]="false" [showContent]="false">
      <h2 slot="header">Whiteboard</h2>
      <app-whiteboard
        slot="preview"
        [deviceId]="settings.device().deviceId"
        [deviceName]="settings.device().deviceName"
        (closed)="onClosed($event)"
      />
    </bootstrap-modal>
  `,
})
export class ModalWhiteboardSettingsComponent {
  protected readonly settings = inject(OpenSettings);
  private readonly toasts = inject(ToastService);
  /**
   * Undefined until the view has been built, which the check for edits counts as no edits.
   */
  private readonly setup = viewChild(WhiteboardComponent);

  constructor() {
    protectEdits(
      () => this.settings.device().deviceId,
      () => !!this.setup()?.hasEdits(),
    );
  }

  /**
   * A complaint and a save are handled independently, and the dialog closes in either case, even
   * when the setup ends with neither.
   */
  protected onClosed({ complaint, isSaved }: WhiteboardSetupEnd): void {
    if (complaint) this.toasts.alert(complaint);
    if (isSaved) this.settings.addSaved('Whiteboard view setup');
    this.settings.closeDialog();
  }
}
