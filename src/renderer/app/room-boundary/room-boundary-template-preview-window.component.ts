/*
 * Shows the live detection preview of one camera against the width and depth of a space. The
 * camera and the first space come with the window's own payload; later spaces arrive as messages
 * and land in `latest`, which the template prefers to the payload. Device id and name are read
 * from the payload alone, so a message changes the measures but not the camera.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { WindowMessagingEventType } from '@shared/events';
import { ButtonComponent } from '../controls/button/button.component';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';
import { WindowService } from '../window/window.service';
import { DetectionZonePreviewComponent } from './detection-preview/detection-zone-preview.component';
import { type WindowCamera, cameraOfWindow } from '../video/camera-of-window';
import { type Boundary } from './lengths';

/**
 * Camera and measures lie flat in one object, which is why `camera` can stand in for a space in
 * the template until a message has come.
 */
type Payload = WindowCamera & Boundary;

/** The window in which a saved space is tried out: who in the room would be inside? */
@Component({
  selector: 'app-room-boundary-template-preview-window',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, DetectionZonePreviewComponent],
  template: `
    <h1>Roomwise preview</h1>
    <p>
      Use the video preview to test the Roomwise. People within the defined space will be indicated with a
      green circle. People outside the defined space will be indicated with a red circle.
    </p>
    @if (camera(); as camera) {
      @let space = latest() ?? camera;
      <app-detection-zone-preview
        [deviceId]="camera.deviceId"
        [deviceName]="camera.deviceName"
        [width]="space.width"
        [depth]="space.depth"
      />
    }
    <button type="button" appButton="primary" (click)="windows.closeWindow()">Close</button>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-rows: auto auto 1fr auto;
      gap: var(--space-4);
      height: 100%;
      padding: var(--space-5);
    }

    app-detection-zone-preview {
      grid-row: 3;
      align-self: center;
      max-height: 100%;
    }

    button {
      grid-row: 4;
      justify-self: end;
    }
  `,
  host: { 'data-tone': 'dark' },
})
export class RoomBoundaryTemplatePreviewWindowComponent {
  protected readonly windows = inject(WindowService);
  protected readonly camera = cameraOfWindow<Payload>();
  /** The window stays when another space of the same camera is to be tried out. */
  protected readonly latest = signal<Boundary | undefined>(undefined);

  constructor() {
    // Registered in the constructor, where `inject` has its injection context. The cast checks
    // nothing at run time: the sender must pass an object with the `width` and `depth` of a
    // `Boundary`, and each message replaces the former space whole.
    inject(IpcWrapperService).on(WindowMessagingEventType.MessageWindowWithData, (space) =>
      this.latest.set(space as unknown as Boundary),
    );
  }
}
