import {
  ChangeDetectionStrategy,
  Component,
  type OnInit,
  computed,
  input,
  output,
  signal,
} from '@angular/core';
import { ChoiceComponent } from './choice.component';

export interface DropdownControlOption {
  id: number | string;
  label: string;
  /** Written by the control: true on the chosen option only. */
  active: boolean;
  disabled?: boolean;
}

let count = 0;

/** A captioned list to choose one option from. */
@Component({
  selector: 'app-dropdown-control',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceComponent],
  template: `
    <div class="caption" [id]="captionId" [class.disabled]="disabled()">{{ dropdownLabel() }}</div>
    <app-choice
      [choices]="choices()"
      [text]="text()"
      [disabled]="disabled()"
      [labelledBy]="dropdownLabel() ? captionId : undefined"
      (choose)="onOptionSelect(dropdownOptions()[$event])"
    />
  `,
  styles: `
    .caption:not(:empty) {
      margin-bottom: var(--space-1);
      font-weight: var(--medium);
    }

    .disabled {
      opacity: 0.45;
    }
  `,
})
export class DropdownControlComponent implements OnInit {
  readonly dropdownOptions = input<DropdownControlOption[]>([]);
  readonly dropdownLabel = input<string>();
  readonly defaultDropdownOptionLabel = input<string>();
  readonly disabled = input(false);
  readonly defaultOption = input<DropdownControlOption>();
  readonly selectedOption = output<DropdownControlOption>();

  protected readonly captionId = `dropdown-caption-${++count}`;
  protected readonly text = signal('');
  private readonly marks = signal(0);
  protected readonly choices = computed(() => {
    this.marks(); // the options are records of the page, which are marked in place
    return this.dropdownOptions().map(({ label, active, disabled }) => ({
      label,
      isActive: active,
      isDisabled: disabled,
    }));
  });

  ngOnInit(): void {
    this.resetDropdownValue();
  }

  /** Shows the text of the start again. The page clears the marks of its options. */
  resetDropdownValue(): void {
    this.text.set(this.defaultOption()?.label ?? (this.defaultDropdownOptionLabel() || 'Select'));
  }

  protected onOptionSelect(chosen: DropdownControlOption): void {
    this.text.set(chosen.label);
    for (const option of this.dropdownOptions()) option.active = option.id === chosen.id;
    this.marks.update((count) => count + 1);
    this.selectedOption.emit(chosen);
  }
}
