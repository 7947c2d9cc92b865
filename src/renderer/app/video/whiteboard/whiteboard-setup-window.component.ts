/*
 * Hosts the whiteboard setup for the window's camera and closes the window when the setup ends.
 * Escape doesn't close the window directly: it calls `close` of the setup, which puts the camera
 * back before it emits `closed`. Only then does `onClosed` pass the outcome to the parent window
 * and close this one.
 */
import { ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { WhiteboardEvents } from '@shared/events';
import { useDevice } from '../../devices/device-use.service';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { WindowService } from '../../window/window.service';
import { cameraOfWindow } from '../camera-of-window';
import { WhiteboardComponent, type WhiteboardSetupEnd } from './whiteboard.component';

/** The window in which a camera's whiteboard is set up. The camera's controller opens it. */
@Component({
  selector: 'whiteboard-setup-window',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [WhiteboardComponent],
  template: `
    @if (camera(); as camera) {
      <app-whiteboard
        [deviceId]="camera.deviceId"
        [deviceName]="camera.deviceName"
        (closed)="onClosed($event)"
      />
    }
  `,
  styles: `
    app-whiteboard {
      height: 100%;
      padding-bottom: var(--space-5);
    }
  `,
  host: { 'data-tone': 'dark', '(document:keydown.escape)': 'setup()?.close()' },
})
export class WhiteboardSetupWindowComponent {
  private readonly ipc = inject(IpcWrapperService);
  private readonly windows = inject(WindowService);
  /**
   * Undefined while no camera is known, so Escape does nothing until then.
   */
  protected readonly setup = viewChild(WhiteboardComponent);
  protected readonly camera = cameraOfWindow();

  constructor() {
    // Handed over as a function, because the camera may still be unknown when the constructor
    // runs.
    useDevice(() => this.camera()?.deviceId);
  }

  /** The controller tells the user, who doesn't see this window any more. */
  protected onClosed({ complaint, isSaved }: WhiteboardSetupEnd): void {
    const { parentId } = this.windows;
    if (complaint) this.windows.messageParentWindow({ complaint });
    // Compared with undefined, so that a parent whose id is 0 is told too.
    if (isSaved && parentId !== undefined)
      this.ipc.send(WhiteboardEvents.WhiteboardSetupWindowSave, parentId);
    this.windows.closeWindow();
  }
}
