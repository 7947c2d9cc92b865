import { CdkTrapFocus } from '@angular/cdk/a11y';
import { Overlay, type OverlayRef } from '@angular/cdk/overlay';
import { TemplatePortal } from '@angular/cdk/portal';
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type ElementRef,
  type TemplateRef,
  ViewContainerRef,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { ButtonComponent } from '../button/button.component';
import { IconComponent } from '../icon/icon.component';
import { FocusHistoryService } from '../focus-history.service';
import { OpenDialogsService } from './open-dialogs.service';

let dialogCount = 0;

/**
 * The frame of every dialog. The owner fills its slots and opens and closes it:
 *
 *   <bootstrap-modal [isOpen]="asking()">
 *     <h2 slot="header">Reset?</h2>
 *     <p slot="content">All settings return to their defaults.</p>
 *     <ng-container slot="footer">
 *       <button appButton data-closes (click)="asking.set(false)">Cancel</button>
 *       <button appButton="primary" (click)="reset()">Reset</button>
 *     </ng-container>
 *   </bootstrap-modal>
 *
 * Escape presses the first enabled control marked `data-closes`, as the cross of `canClose` is; without one the dialog
 * stays.
 */
@Component({
  selector: 'bootstrap-modal',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, CdkTrapFocus, IconComponent],
  templateUrl: './bootstrap-modal.component.html',
  styleUrl: './bootstrap-modal.component.css',
})
export class BootstrapModalComponent {
  readonly isOpen = input(false);
  /** How long the closed frame stays for its fade, in milliseconds. */
  readonly transition = input(300);
  readonly showFooter = input(true);
  /** `false`: the content reaches the edges. */
  readonly showContent = input(true);
  readonly headerWithPadding = input(true);
  /** Turning true brings the content back to its top. */
  readonly scrollTop = input(false);
  /** `false`: no shadows where the content goes on. */
  readonly showScroll = input(true);
  /** Offers a cross in the header. */
  readonly canClose = input(false, { transform: booleanAttribute });
  /** The cross was pressed, and what it ends takes its time. */
  readonly isClosing = input(false);
  /** The cross was pressed. The owner closes the dialog. */
  readonly closing = output<void>();
  readonly size = input<'small' | 'medium' | 'large' | 'page'>('medium');

  protected readonly headerId = `dialog-header-${++dialogCount}`;
  protected readonly isVisible = signal(false);
  /** The arrow keys scroll what has the focus. */
  protected readonly isScrollable = signal(false);
  protected readonly isCovered = computed(() => this.openDialogs.top() !== this);

  private readonly openDialogs = inject(OpenDialogsService);
  private readonly focusHistory = inject(FocusHistoryService);
  private readonly overlay = inject(Overlay);
  private readonly viewContainer = inject(ViewContainerRef);
  private readonly frame = viewChild.required<TemplateRef<unknown>>('frame');
  private readonly dialog = viewChild<ElementRef<HTMLElement>>('dialog');
  private readonly focusTrap = viewChild(CdkTrapFocus);
  private readonly content = viewChild<ElementRef<HTMLElement>>('content');
  private overlayRef?: OverlayRef;
  private pending?: ReturnType<typeof setTimeout>;

  constructor() {
    effect(() => {
      const isOpen = this.isOpen();
      untracked(() => (isOpen ? this.open() : this.close()));
    });
    effect(() => {
      if (this.scrollTop()) this.content()?.nativeElement.scrollTo({ top: 0, behavior: 'smooth' });
    });
    inject(DestroyRef).onDestroy(() => {
      if (this.isVisible()) this.openDialogs.leavePlace();
      this.remove();
    });
  }

  /** What had the focus may have gone, or can't be used for a while: the keyboard stays in the dialog. */
  protected keepFocus(): void {
    setTimeout(() => {
      const isLost = document.activeElement === document.body && document.hasFocus();
      if (isLost && !this.isCovered()) this.dialog()?.nativeElement.focus({ preventScroll: true });
    });
  }

  private open(): void {
    clearTimeout(this.pending);
    this.isVisible.update((isVisible) => isVisible || this.openDialogs.hasFreePlace);
    if (!this.overlayRef) {
      this.overlayRef = this.overlay.create({
        positionStrategy: this.overlay.position().global(),
        width: '100%',
        height: '100%',
      });
      this.overlayRef.attach(new TemplatePortal(this.frame(), this.viewContainer));
      this.overlayRef.keydownEvents().subscribe((event) => this.onKey(event));
    }
    this.openDialogs.add(this);
    // The fade starts from the hidden state, so that state has to be drawn first.
    this.pending = setTimeout(() => {
      this.isVisible.set(true);
      const { scrollHeight, clientHeight } = this.content()!.nativeElement;
      this.isScrollable.set(scrollHeight > clientHeight);
      this.takeFocus();
    });
  }

  private close(): void {
    if (!this.overlayRef) return;
    clearTimeout(this.pending);
    this.isVisible.set(false);
    this.leave();
    this.pending = setTimeout(() => this.remove(), this.transition());
  }

  private remove(): void {
    if (!this.overlayRef) return;
    clearTimeout(this.pending);
    this.leave();
    this.overlayRef.dispose();
    this.overlayRef = undefined;
  }

  private leave(): void {
    this.openDialogs.remove(this);
    this.focusHistory.goBack();
  }

  private onKey(event: KeyboardEvent): void {
    if (event.key !== 'Escape' || event.defaultPrevented) return;
    this.dialog()?.nativeElement.querySelector<HTMLElement>('[data-closes]:not(:disabled)')?.click();
  }

  /** A dialog may open with nothing to press in it. */
  private takeFocus(): void {
    const dialog = this.dialog()?.nativeElement;
    if (!dialog || dialog.contains(document.activeElement)) return;
    if (!this.focusTrap()?.focusTrap?.focusInitialElement()) dialog.focus();
  }
}
