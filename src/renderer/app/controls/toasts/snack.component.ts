/*
 * Creates the content component named by a snack's handle and hands it that same handle through an
 * injector of its own. Variants set on the handle travel back as a signal and become the class of
 * the card, so content and opener can both change its look.
 */
import { NgComponentOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, Injector, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { switchMap } from 'rxjs';
import { SnackInjectionToken, type SnackRefAdapter } from './snack-ref-adapter';

/** The card around one snack's content. */
@Component({
  selector: 'app-snack',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [NgComponentOutlet],
  template: `<ng-container *ngComponentOutlet="ref().componentType; injector: contentInjector()" />`,
  styles: `
    :host {
      display: block;
      border: 1px solid transparent;
      border-radius: var(--radius-lg);
      background: var(--surface-sunken);
      box-shadow: var(--shadow-2);
      animation: enter 0.3s cubic-bezier(0.35, 0, 0.25, 1);
    }

    :host(.kvu-snack-danger) {
      border-color: color-mix(in srgb, var(--danger) 75%, transparent);
      box-shadow: 0 4px 24px color-mix(in srgb, var(--danger) 30%, transparent);
    }

    @keyframes enter {
      from {
        opacity: 0;
        transform: scale(0.9);
      }
    }
  `,
  host: { 'data-tone': 'dark', role: 'status', '[class]': 'look()' },
})
export class SnackComponent {
  readonly ref = input.required<SnackRefAdapter>();

  private readonly injector = inject(Injector);
  /**
   * The parent keeps everything else injectable; only the handle is added. It is computed, so
   * another `ref` gets another injector.
   */
  protected readonly contentInjector = computed(() =>
    Injector.create({
      parent: this.injector,
      providers: [{ provide: SnackInjectionToken, useValue: this.ref() }],
    }),
  );

  /**
   * The handle replays its latest variant, so one set before this card existed still arrives.
   * `switchMap` drops the previous handle when `ref` changes.
   */
  private readonly variant = toSignal(toObservable(this.ref).pipe(switchMap((ref) => ref.variantChanges)));
  protected readonly look = computed(() => {
    const variant = this.variant();
    return variant ? `kvu-snack kvu-snack-${variant}` : 'kvu-snack';
  });
}
