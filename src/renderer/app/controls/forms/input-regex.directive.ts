import { Directive, ElementRef, inject, input, output } from '@angular/core';
import { NgControl } from '@angular/forms';

/** Takes back an edit that leaves the field with a text which the pattern doesn't find. */
@Directive({
  selector: 'input[inputRegex]',
  host: { '(keydown)': 'check()', '(paste)': 'check()' },
})
export class InputRegexDirective {
  readonly inputRegex = input('.*');
  readonly ngModelChange = output<string>();

  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly control = inject(NgControl);

  protected check(): void {
    const before = this.field.value;
    // The edit reaches the field after the event.
    setTimeout(() => {
      if (new RegExp(this.inputRegex()).test(this.field.value)) return;
      this.field.value = before;
      this.control.control?.setValue(before);
      this.ngModelChange.emit(before);
    });
  }
}
