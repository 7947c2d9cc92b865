import {
  Directive,
  ElementRef,
  Injector,
  afterNextRender,
  booleanAttribute,
  effect,
  inject,
  input,
} from '@angular/core';

/** Takes the keyboard to a field when it appears, and again whenever the condition turns true. */
@Directive({
  selector: '[appAutoFocus]',
  // A dialog that opens with the field would otherwise take the focus to its first button.
  host: { cdkFocusInitial: '' },
})
export class AutoFocusDirective {
  readonly appAutoFocus = input(true, { transform: booleanAttribute });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const injector = inject(Injector);
    const fields = 'input:enabled:not([hidden]), textarea:enabled';
    const focus = () => (host.querySelector<HTMLElement>(fields) ?? host).focus();
    // A field that was disabled can take the focus once that shows.
    effect(() => {
      if (this.appAutoFocus()) afterNextRender(focus, { injector });
    });
  }
}
