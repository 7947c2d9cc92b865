/*
 * Asks whether to exit although a device is being updated, and turns the answer into one of two
 * actions. "Yes" sends an event over IPC, "No" goes to the window service to close the window. The
 * auto focus directive and the primary style are both on the button that lets the update continue.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { AppGeneralEvents } from '@shared/events';
import { ButtonComponent } from '../controls/button/button.component';
import { AutoFocusDirective } from '../controls/forms/auto-focus.directive';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';
import { WindowService } from '../window/window.service';

/** Asked when the user exits from the tray menu while a device is being updated. */
@Component({
  selector: 'app-exit-confirmation',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AutoFocusDirective, ButtonComponent],
  template: `
    <main>
      <h1>Exiting Morva Pallex</h1>
      <p>
        Exiting out of Morva Pallex while updating your device could cause damage to your device.
        <br />
        Do you still want to exit Morva Pallex?
      </p>
      <div class="buttons">
        <button appButton (click)="exitKVU()">Yes, exit Morva Pallex</button>
        <button appButton="primary" appAutoFocus (click)="closeExitConfirmationWindow()">
          No, continue to update
        </button>
      </div>
    </main>
  `,
  styles: `
    :host {
      display: block;
      height: 100%;
      background: var(--page);
    }

    main {
      display: flex;
      flex-direction: column;
      gap: var(--space-3);
      height: 100%;
      padding: var(--space-5);
    }

    h1 {
      font-size: var(--text-lg);
    }

    .buttons {
      display: flex;
      justify-content: flex-end;
      gap: var(--space-3);
      margin-top: auto;
    }
  `,
})
export class ExitConfirmationComponent {
  private readonly ipc = inject(IpcWrapperService);
  private readonly windows = inject(WindowService);

  /**
   * Only sends the event: nothing is awaited, and the exit itself is left to the receiver.
   */
  protected exitKVU(): void {
    this.ipc.send(AppGeneralEvents.ExitKVU);
  }

  /**
   * Sends no exit event, so declining has no other effect here than the request to close the
   * window.
   */
  protected closeExitConfirmationWindow(): void {
    this.windows.closeWindow();
  }
}
