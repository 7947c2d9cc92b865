import { InjectionToken, type Type } from '@angular/core';
import { ReplaySubject, Subject } from 'rxjs';

export type SnackVariant = 'danger' | undefined;

/** The handle of one snack, held by whoever opened it and by its content. */
export class SnackRefAdapter {
  private readonly closed = new Subject<void>();
  private readonly variants = new ReplaySubject<SnackVariant>(1);

  readonly onClosed = this.closed.asObservable();
  readonly variantChanges = this.variants.asObservable();
  isClosed = false;

  constructor(
    readonly id: number,
    readonly componentType: Type<unknown>,
  ) {}

  set variant(variant: SnackVariant) {
    this.variants.next(variant);
  }

  dismiss(): void {
    this.isClosed = true;
    this.closed.next();
    this.closed.complete();
    this.variants.complete();
  }
}

/** Gives a snack's content its own handle. */
export const SnackInjectionToken = new InjectionToken<SnackRefAdapter>('SnackToken');
