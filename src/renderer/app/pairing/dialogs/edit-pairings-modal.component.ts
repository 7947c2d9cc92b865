/*
 * Shows a device's pairings, lets the user tick those that aren't connected, and has the device
 * forget them. The list starts from the device's record and is replaced by each answer to a poll;
 * sorting, the free ones and the chosen ones all derive from it. Ticks are kept apart from the
 * list, by address, and count only while their device is free. Unpairing works through the chosen
 * ones, then reports to the host and closes.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type SerializedDevice } from '@shared/models';
import { EMPTY, catchError, defer, exhaustMap, timer } from 'rxjs';
import { ButtonComponent } from '../../controls/button/button.component';
import { somethingWentWrong } from '../../devices/settings/settings-questions';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { QuestionsService } from '../../controls/dialogs/questions.service';
import { PairingService } from '../pairing.service';

/**
 * A tick during a pending question is lost, not queued: if the answer to the question at 0 s takes
 * 4 s, the next question goes out at 6 s.
 */
const POLL_MS = 3000;

/** Lets the user pick paired devices that a dongle, headset or speakerphone is to forget. A connected one stays. */
@Component({
  selector: 'app-edit-pairings-modal',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, ButtonComponent],
  template: `
    <bootstrap-modal canClose [isOpen]="true" (closing)="closed.emit()">
      <h2 slot="header">{{ title() }}</h2>
      <div slot="content" cdkFocusInitial>
        <p>{{ advice() }}</p>
        <label class="row all" [class.dimmed]="free().length === 0">
          Select all
          <input
            type="checkbox"
            [checked]="areAllChosen()"
            [disabled]="free().length === 0"
            (change)="tickAll(!areAllChosen())"
          />
        </label>
        @for (paired of pairings(); track paired.deviceBTAddr) {
          @if (paired.isConnected) {
            <div class="row">
              {{ paired.deviceName }}
              <span class="connected">Connected</span>
            </div>
          } @else {
            <label class="row">
              {{ paired.deviceName }}
              <input
                type="checkbox"
                [checked]="ticked().has(paired.deviceBTAddr)"
                (change)="toggle(paired.deviceBTAddr)"
              />
            </label>
          }
        }
      </div>
      <ng-container slot="footer">
        <button type="button" appButton (click)="closed.emit()">Close</button>
        <button
          type="button"
          appButton="primary"
          [busy]="isUnpairing()"
          [disabled]="chosen().length === 0 || isUnpairing()"
          (click)="unpair()"
        >
          Unpair
        </button>
      </ng-container>
    </bootstrap-modal>
  `,
  styles: `
    p {
      margin-bottom: var(--space-3);
      color: var(--text-quiet);
    }

    .row {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-4);
      min-height: 2.75rem;
      font-weight: var(--medium);
    }

    label:not(.dimmed) {
      cursor: pointer;
    }

    .all {
      border-bottom: 1px solid var(--line);
      font-weight: var(--bold);
    }

    .dimmed,
    .connected {
      color: var(--text-quiet);
    }

    .connected {
      font-weight: var(--regular);
    }
  `,
})
export class EditPairingsModalComponent {
  readonly title = input.required<string>();
  readonly advice = input.required<string>();
  /** Whose pairings they are. */
  readonly device = input.required<SerializedDevice>();
  /**
   * Emitted before `closed`, and only if at least one pairing was removed.
   */
  readonly unpaired = output<void>();
  readonly closed = output<void>();

  private readonly pairing = inject(PairingService);
  private readonly questions = inject(QuestionsService);
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Computed by itself, so that an update of the device which carries the same array doesn't reset
   * the list below.
   */
  private readonly recorded = computed(() => this.device().bt?.pairedBTDevices);
  /**
   * Polls write to it, and a new array in the device's record replaces what they wrote; whichever
   * came last is shown.
   */
  private readonly latest = linkedSignal(() => this.recorded() ?? []);
  /** Connected ones first. Devices and their records list them in different orders, so the names decide the rest. */
  protected readonly pairings = computed(() =>
    this.latest().toSorted(
      (one, other) =>
        Number(other.isConnected) - Number(one.isConnected) || one.deviceName.localeCompare(other.deviceName),
    ),
  );

  /** By address, so that a tick survives a newer list. */
  protected readonly ticked = signal<ReadonlySet<string>>(new Set());
  protected readonly free = computed(() => this.pairings().filter(({ isConnected }) => !isConnected));
  /**
   * With A and B ticked, B drops out once it connects, and only A is unpaired. B's tick remains
   * and counts again when B disconnects.
   */
  protected readonly chosen = computed(() =>
    this.free().filter(({ deviceBTAddr }) => this.ticked().has(deviceBTAddr)),
  );
  /**
   * Without the first condition an empty list would count as fully chosen, since 0 equals 0.
   */
  protected readonly areAllChosen = computed(
    () => this.free().length > 0 && this.chosen().length === this.free().length,
  );
  protected readonly isUnpairing = signal(false);

  constructor() {
    // The device is read at each poll and not here, because a required input has no value yet in
    // the constructor.
    const ask = () => this.pairing.getPairingListAsync(this.device().deviceId);
    // Only dongles tell when their list changes.
    timer(0, POLL_MS)
      .pipe(
        // A slow answer is waited for, and a missing one leaves the list as it is.
        exhaustMap(() => defer(ask).pipe(catchError(() => EMPTY))),
        takeUntilDestroyed(),
      )
      .subscribe((pairings) => this.latest.set(pairings));
  }

  /**
   * Replaces all ticks, so clearing also drops those of devices that have connected since. The box
   * passes the opposite of its state: with two of three ticked, a click ticks all three.
   */
  protected tickAll(on: boolean): void {
    this.ticked.set(new Set(on ? this.free().map(({ deviceBTAddr }) => deviceBTAddr) : []));
  }

  protected toggle(address: string): void {
    // A signal compares by reference, so a change within the same set would go unnoticed.
    const ticked = new Set(this.ticked());
    // delete tells whether the address was there, so one call both unticks it and shows whether to
    // tick it instead.
    if (!ticked.delete(address)) ticked.add(address);
    this.ticked.set(ticked);
  }

  protected async unpair(): Promise<void> {
    const device = this.device();
    // Taken once, because polls go on during the loop and change the list; the count of failures
    // has to refer to the same devices.
    const chosen = this.chosen();
    let failures = 0;
    this.isUnpairing.set(true);
    // One after another: after each the service process reads the whole list again.
    for (const paired of chosen)
      await this.pairing.unpairSelectedDevice(device.deviceId, paired).catch(() => failures++);
    // The host may have removed the dialog during the loop, and an output throws when it emits
    // after that.
    if (!this.destroyRef.destroyed) {
      // If one of three fails, the host still hears of the other two and the user of the failure.
      // If all three fail, the dialog only closes.
      if (failures < chosen.length) this.unpaired.emit();
      this.closed.emit();
    }
    // Stands outside the check, so the user learns of a failure even when the dialog has gone.
    if (failures > 0) void this.questions.ask(somethingWentWrong(device));
  }
}
