import { Injectable, type OnDestroy, inject, signal } from '@angular/core';
import { LoggingService } from '../../window/logging.service';
import { HeadModel, type IDetectedFace } from './head-model';

/** A model that fails so often in a row has broken. */
const FAILURES = 3;

/** Finds the heads of the people in a playing video, picture after picture. */
@Injectable()
export class DetectionService implements OnDestroy {
  private readonly log = inject(LoggingService);
  private readonly found = signal<readonly IDetectedFace[]>([]);
  /** In the last picture that was looked at. */
  readonly detectedFaces = this.found.asReadonly();
  private model?: HeadModel;

  /** Ends what ran before. */
  async initModel(modelPath: string): Promise<void> {
    this.dispose();
    this.model = new HeadModel();
    await this.model.load(modelPath);
  }

  /** Until the video pauses, or `dispose`. Fails when the model does, again and again. */
  async detectVideo(video: HTMLVideoElement): Promise<void> {
    const { model } = this;
    if (!model) throw new Error('Model not initialized. call initModel(modelpath) first');
    for (let failures = 0; !video.paused && !video.ended;) {
      await new Promise(requestAnimationFrame);
      try {
        const faces = await model.detect(new VideoFrame(video));
        if (this.model !== model) return;
        this.found.set(faces);
        failures = 0;
      } catch (error) {
        if (this.model !== model) return;
        this.log.error('detection.service', 'detectVideo', error);
        if (++failures === FAILURES) throw error;
      }
    }
    if (this.model === model) this.dispose();
  }

  dispose(): void {
    this.model?.end();
    this.model = undefined;
  }

  ngOnDestroy(): void {
    this.dispose();
  }
}
