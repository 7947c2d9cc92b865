/*
 * Fills the window with the content stream of the window's camera, and stays empty until that
 * camera is known.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { enumStreamType } from '@shared/models';
import { cameraOfWindow } from '../camera-of-window';
import { VideoPreviewComponent } from '../video-preview.component';

/** The window that shows the whiteboard as a camera shares it. */
@Component({
  selector: 'whiteboard-view-window',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [VideoPreviewComponent],
  template: `
    @if (camera(); as camera) {
      <app-video-preview
        takeOver="as-window"
        [deviceId]="camera.deviceId"
        [deviceName]="camera.deviceName"
        [streamType]="Content"
      />
    }
  `,
  styles: `
    app-video-preview {
      height: 100%;
    }
  `,
})
export class WhiteboardViewWindowComponent {
  /**
   * A template can reach only members of its component, so the enum's value is held here.
   */
  protected readonly Content = enumStreamType.Content;
  protected readonly camera = cameraOfWindow();
}
