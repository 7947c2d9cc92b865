/*
 * Fills a window with the live picture of one camera and lays a single close button over its upper
 * right corner. The camera comes from `cameraOfWindow`, and its id and name go on to the preview,
 * which asks for the stream itself. Closing goes through the window service, so nothing here ends
 * the stream.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ButtonComponent } from '../controls/button/button.component';
import { IconComponent } from '../controls/icon/icon.component';
import { TooltipDirective } from '../controls/tooltip/tooltip.directive';
import { WindowService } from '../window/window.service';
import { cameraOfWindow } from './camera-of-window';
import { VideoPreviewComponent } from './video-preview.component';

/** The window that shows nothing but what a camera sees. */
@Component({
  selector: 'app-preview-popout',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, IconComponent, TooltipDirective, VideoPreviewComponent],
  template: `
    @if (camera(); as camera) {
      <app-video-preview [deviceId]="camera.deviceId" [deviceName]="camera.deviceName" takeOver="as-window" />
    }
    <button
      type="button"
      appButton="icon"
      class="over-picture"
      aria-label="Close window"
      appTooltip="Close window"
      tooltipPlacement="left"
      (click)="windows.closeWindow()"
    >
      <app-icon name="picture-in-picture" />
    </button>
  `,
  styles: `
    :host {
      display: grid;
      position: relative;
      height: 100%;
      background: var(--surface-sunken);
    }

    button {
      position: absolute;
      top: var(--space-2);
      right: var(--space-2);
    }
  `,
  host: { 'data-tone': 'dark' },
})
export class PreviewPopoutComponent {
  protected readonly windows = inject(WindowService);
  /**
   * The template builds the preview only while this gives a camera; without one, the dark window
   * still offers its close button.
   */
  protected readonly camera = cameraOfWindow();
}
