import { Directive, output } from '@angular/core';

/** Tells when the pointer enters and leaves the element. */
@Directive({
  selector: '[appMouseOver]',
  host: { '(mouseenter)': 'appMouseOver.emit(true)', '(mouseleave)': 'appMouseOver.emit(false)' },
})
export class MouseOverDirective {
  readonly appMouseOver = output<boolean>();
}
