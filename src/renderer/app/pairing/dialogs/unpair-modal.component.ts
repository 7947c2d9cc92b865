/*
 * Shows a list of pairings with checkboxes and hands the chosen ones to its host, which does the
 * actual unpairing and closing. Only addresses are stored as state; the free devices, the chosen
 * ones and the state of "Select all" are derived from those addresses and the current list. A
 * newer list from the host therefore corrects the selection without any extra step.
 */
import { ChangeDetectionStrategy, Component, computed, input, output, signal } from '@angular/core';
import { type BluetoothPairedDevice } from '@shared/models';
import { ButtonComponent } from '../../button/button.component';
import { BootstrapModalComponent } from '../../dialogs/bootstrap-modal.component';

/** Lets the user pick paired devices that the dongle is to forget. A connected one stays. */
@Component({
  selector: 'app-unpair-modal',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, ButtonComponent],
  template: `
    <bootstrap-modal [isOpen]="true">
      <h2 slot="header">{{ title() }}</h2>
      <div slot="content">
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
        @for (device of pairings(); track device.deviceBTAddr) {
          @if (device.isConnected) {
            <div class="row">
              {{ device.deviceName }}
              <span class="connected">Connected</span>
            </div>
          } @else {
            <label class="row">
              {{ device.deviceName }}
              <input
                type="checkbox"
                [checked]="ticked().has(device.deviceBTAddr)"
                (change)="toggle(device.deviceBTAddr)"
              />
            </label>
          }
        }
      </div>
      <ng-container slot="footer">
        <button type="button" appButton data-closes (click)="closed.emit()">Close</button>
        <button
          type="button"
          appButton="primary"
          [busy]="isUnpairing()"
          [disabled]="chosen().length === 0 || isUnpairing()"
          (click)="unpair.emit(chosen())"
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
export class UnpairModalComponent {
  readonly title = input.required<string>();
  readonly advice = input.required<string>();
  readonly pairings = input.required<readonly BluetoothPairedDevice[]>();
  /**
   * While the host sets this, the Unpair button is busy and disabled, which keeps the same choice
   * from being sent twice.
   */
  readonly isUnpairing = input(false);
  /**
   * Carries the device objects of the current list, not just the ticked addresses.
   */
  readonly unpair = output<readonly BluetoothPairedDevice[]>();
  readonly closed = output<void>();

  /** By address, so that a tick survives a newer list. */
  protected readonly ticked = signal<ReadonlySet<string>>(new Set());
  /**
   * Connected devices are left out here, so neither "Select all" nor the Unpair button can reach
   * them.
   */
  protected readonly free = computed(() => this.pairings().filter(({ isConnected }) => !isConnected));
  /**
   * A ticked address counts only while its device is free. If a ticked device connects, it leaves
   * the choice, and it returns ticked once it disconnects, because ticked itself is not pruned.
   */
  protected readonly chosen = computed(() =>
    this.free().filter(({ deviceBTAddr }) => this.ticked().has(deviceBTAddr)),
  );
  /**
   * With three pairings of which one is connected, two ticks are enough: 2 of 2. The check for
   * more than zero matters for an empty list, where 0 of 0 would otherwise show as all chosen.
   */
  protected readonly areAllChosen = computed(
    () => this.free().length > 0 && this.chosen().length === this.free().length,
  );

  /**
   * Replaces the whole set, so ticks kept for devices that are connected or gone are dropped too,
   * whichever way it is switched.
   */
  protected tickAll(on: boolean): void {
    this.ticked.set(new Set(on ? this.free().map(({ deviceBTAddr }) => deviceBTAddr) : []));
  }

  protected toggle(address: string): void {
    // A copy is needed because a signal compares by identity: changing the set in place and
    // setting it again would notify nobody.
    const ticked = new Set(this.ticked());
    // Set.delete returns false when the address was not there, and that is the case in which it
    // has to be added.
    if (!ticked.delete(address)) ticked.add(address);
    this.ticked.set(ticked);
  }
}
