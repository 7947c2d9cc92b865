/*
 * Reads the bands of one headset, shows them as sliders and writes the gains back. A movement
 * changes the bands in memory at once and marks them as unsent; the write follows when the sliders
 * rest, or immediately after a reset. Each write is checked by reading the bands again, and
 * closing the window sends what is still unsent. The device id comes from the window's payload and
 * must be there before the first request.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type MusicEqualizerParam } from '@shared/models';
import { Subject, debounceTime } from 'rxjs';
import { BusyComponent } from '../controls/busy.component';
import { ButtonComponent } from '../controls/button/button.component';
import { useDevice } from '../devices/device-use.service';
import { latestOnly } from '../window/channels/latest-only';
import { SliderComponent } from '../controls/forms/slider.component';
import { LoggingService } from '../window/logging.service';
import { ToastService } from '../controls/toasts/toast.service';
import { WindowService } from '../window/window.service';
import { frequencyLabel } from './frequency-label';
import { MusicEqualizerService } from './music-equalizer.service';

/** The sliders have come to rest. */
const AT_REST_MS = 300;

/** The window in which users change how music sounds in one headset. */
@Component({
  selector: 'app-music-equalizer',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BusyComponent, ButtonComponent, SliderComponent],
  templateUrl: './music-equalizer.component.html',
  styleUrl: './music-equalizer.component.css',
  host: { 'data-tone': 'dark' },
})
export class MusicEqualizerComponent {
  private readonly equalizer = inject(MusicEqualizerService);
  private readonly windows = inject(WindowService);
  private readonly toasts = inject(ToastService);
  private readonly log = inject(LoggingService);

  protected readonly frequencyLabel = frequencyLabel;
  protected readonly musicEqualizerParams = signal<readonly MusicEqualizerParam[]>([]);
  protected readonly isRefreshing = signal(true);
  protected readonly settingValue = signal<'idle' | 'busy' | 'refused'>('idle');

  /**
   * Empty until `start` has read the payload.
   */
  private readonly deviceId = signal('');
  private readonly gains = computed(() => this.musicEqualizerParams().map(({ currentGain }) => currentGain));
  /** The headset has not been sent what the sliders show. */
  private isChanged = false;
  private readonly movements = new Subject<void>();
  private readonly write = latestOnly<void>(() => this.writeGains());

  constructor() {
    useDevice(this.deviceId);
    // `takeUntilDestroyed` without an argument needs an injection context, so this has to stay in
    // the constructor.
    this.movements.pipe(debounceTime(AT_REST_MS), takeUntilDestroyed()).subscribe(() => void this.write());
    this.windows.addCloseListener(() => {
      // The delay may still be running when the window closes, so the gains are sent here without
      // it.
      if (this.isChanged) void this.equalizer.setEqualizerParameters(this.gains(), this.deviceId());
      return true;
    });
    void this.start();
  }

  /**
   * `readBands` doesn't reject, so the busy state ends after a failure too; the list is then empty
   * and a toast tells of it.
   */
  protected async refresh(): Promise<void> {
    this.isRefreshing.set(true);
    this.musicEqualizerParams.set(await this.readBands());
    this.isRefreshing.set(false);
    if (this.musicEqualizerParams().length === 0) this.toasts.alert('Could not get equalizer parameters');
  }

  protected onValueChange(band: number, value: string): void {
    this.change((gain, index) => (index === band ? Number(value) : gain));
    this.movements.next();
  }

  protected resetAll(): void {
    // All gains become 0 and go out without the delay. A delayed write of an earlier movement then
    // finds nothing unsent.
    this.change(() => 0);
    void this.write();
  }

  private async start(): Promise<void> {
    // The id comes first, since `refresh` asks with it.
    this.deviceId.set(String((await this.windows.getPayloadAsync())['deviceId']));
    await this.refresh();
  }

  private change(gainOf: (gain: number, index: number) => number): void {
    // Builds a new array with new objects, so that the signal notices the change.
    this.musicEqualizerParams.update((bands) =>
      bands.map((band, index) => ({ ...band, currentGain: gainOf(band.currentGain, index) })),
    );
    this.isChanged = true;
  }

  private async writeGains(): Promise<void> {
    if (!this.isChanged) return; // "Restore" was faster
    // Cleared before the waiting starts, so that a movement during the write sets it again and is
    // not lost.
    this.isChanged = false;
    this.settingValue.set('busy');
    // Keeps what was sent, because the sliders may move before the comparison.
    const gains = this.gains();
    await this.answer(this.equalizer.setEqualizerParameters(gains, this.deviceId()));
    // Only the headset knows whether it took them: a refusal is answered like a success.
    const bands = await this.readBands();
    // Sent [5, 1, 0] and read [2, 1, 0] is a refusal. A band missing from the reading counts as
    // refused too, so a failed reading does as well.
    const isTaken = gains.every((gain, band) => gain === bands[band]?.currentGain);
    // A newer movement hides the refusal, as the gains compared are already out of date.
    this.settingValue.set(isTaken || this.isChanged ? 'idle' : 'refused');
    // After a failed reading or a newer movement the sliders stay as they are.
    if (bands.length > 0 && !this.isChanged) this.musicEqualizerParams.set(bands);
  }

  private async readBands(): Promise<readonly MusicEqualizerParam[]> {
    return (await this.answer(this.equalizer.getEqualizerParameters(this.deviceId()))) ?? [];
  }

  /**
   * Logs a failure and turns it into undefined, so that callers go on without a `try` of their
   * own.
   */
  private async answer<Answer>(answer: Promise<Answer>): Promise<Answer | undefined> {
    try {
      return await answer;
    } catch (error) {
      this.log.error('music-equalizer.component', 'the headset', error);
      return undefined;
    }
  }
}
