/*
 * Opens the preview window for the camera that the slider service knows, and locks its button
 * until the request to open has ended, whether it succeeded or not.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { WindowType } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { LoggingService } from '../../window/logging.service';
import { WindowService } from '../../window/window.service';
import { CameraSlidersService } from './camera-sliders.service';

/** Shows what the camera sees in a window of its own, so that the effect of the sliders can be watched. */
@Component({
  selector: 'footer-hybrid',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, IconComponent],
  template: `
    <button type="button" appButton [disabled]="isToggleingPreviewWindow()" (click)="showPreviewWindow()">
      <app-icon name="camera" /> Open preview window
    </button>
  `,
})
export class FooterHybridComponent {
  private readonly camera = inject(CameraSlidersService);
  private readonly windows = inject(WindowService);
  private readonly log = inject(LoggingService);

  /**
   * True only while the window is being opened, not for as long as it stays open.
   */
  protected readonly isToggleingPreviewWindow = signal(false);

  protected async showPreviewWindow(): Promise<void> {
    // Set before the wait, so that a second press can't ask for another window meanwhile.
    this.isToggleingPreviewWindow.set(true);
    try {
      // The device is spread into a new object; without a device yet, that object is empty.
      await this.windows.openWindow(WindowType.PreviewPopout, false, true, { ...this.camera.device() });
    } catch (error) {
      this.log.error('footer-hybrid.component', 'showPreviewWindow', error);
    } finally {
      // Runs after a failure too, which lets the user try again.
      this.isToggleingPreviewWindow.set(false);
    }
  }
}
