/*
 * Edits the name of a space and shows a note and a character count below it. The parent shares the
 * text through the two-way `name` model and hands in the reason of a refusal, while the length is
 * judged here. `isUsableName` lets a parent block saving by the same limit that the field
 * displays.
 */
import { ChangeDetectionStrategy, Component, computed, input, model } from '@angular/core';
import { RoomBoundaryLimitsDefined } from '@shared/models';
import { AutoFocusDirective } from '../controls/forms/auto-focus.directive';

const { max } = RoomBoundaryLimitsDefined.name;

/**
 * Nothing is trimmed: a single blank passes, while an empty name and one of `max + 1` UTF-16 units
 * don't.
 */
export const isUsableName = (name: string): boolean => name.length > 0 && name.length <= max;

/** The field for the name of a space. */
@Component({
  selector: 'app-space-name',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AutoFocusDirective],
  template: `
    <label for="enterZoneName">Name</label>
    <input
      #field
      appAutoFocus
      id="enterZoneName"
      type="text"
      placeholder="Enter name"
      aria-describedby="enterZoneName-note"
      [value]="name()"
      [attr.aria-invalid]="!!note() || null"
      (input)="name.set(field.value)"
    />
    <div id="enterZoneName-note" class="note" [class.error]="note()">
      <span aria-live="polite">{{ note() }}</span>
      <span>{{ name().length }}/{{ max }}</span>
    </div>
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-1);
    }

    label {
      font-weight: var(--medium);
    }

    .note {
      display: flex;
      justify-content: space-between;
      gap: var(--space-3);
      min-height: 1.5em;
      color: var(--text-quiet);
      font-size: var(--text-sm);
    }

    .error {
      color: var(--danger);
    }
  `,
})
export class SpaceNameComponent {
  readonly name = model.required<string>();
  /** Why the name was refused. */
  readonly refusal = input('');

  protected readonly max = max;
  /**
   * Excess length goes before a refusal from outside. An empty name gets no complaint of its own,
   * although `isUsableName` rejects it.
   */
  protected readonly note = computed(() =>
    this.name().length > max ? 'Character length exceeded' : this.refusal(),
  );
}
