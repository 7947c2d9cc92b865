import { Directive, output } from '@angular/core';

/** A button that does something for as long as it is held: `<button appHold (hold)="…" (release)="…">`. */
@Directive({
  selector: 'button[appHold]',
  host: {
    // The browser would take a finger that slips for one that scrolls.
    '[style.touch-action]': '"none"',
    '(pointerdown)': 'onPointer($event)',
    '(lostpointercapture)': 'end()',
    '(keydown.space)': 'onKey($event)',
    '(keydown.enter)': 'onKey($event)',
    '(keyup)': 'end()',
    '(blur)': 'end()',
    '(click)': 'onClick($event)',
  },
})
export class HoldDirective {
  readonly hold = output();
  /** Comes once for each `hold`, wherever the pointer is by then. */
  readonly release = output();
  private isHeld = false;

  protected onPointer(event: PointerEvent): void {
    if (event.button !== 0) return;
    (event.currentTarget as HTMLElement).setPointerCapture(event.pointerId);
    this.begin();
  }

  protected onKey(event: Event): void {
    event.preventDefault();
    this.begin();
  }

  /** Voice control and screen readers press no button down: all that they do is click. */
  protected onClick({ pointerType }: PointerEvent): void {
    if (pointerType) return;
    this.begin();
    this.end();
  }

  private begin(): void {
    if (this.isHeld) return;
    this.isHeld = true;
    this.hold.emit();
  }

  protected end(): void {
    if (!this.isHeld) return;
    this.isHeld = false;
    this.release.emit();
  }
}
