import { Injectable, type Type } from '@angular/core';
import { Subject } from 'rxjs';
import { SnackRefAdapter } from './snack-ref-adapter';

export type ToastType = 'alert' | 'alert-bottom' | 'confirm' | 'confirm-bottom';

export interface ToastOptions {
  /** How long the text stays, in milliseconds. */
  duration: number;
}

export interface ToastMessage extends ToastOptions {
  message: string;
  type: ToastType;
}

const defaults: ToastOptions = { duration: 5000 };

/**
 * Passing notices of this window: a toast is one line that tells how something went; a snack is a card that stays
 * until it is dismissed.
 */
@Injectable({ providedIn: 'root' })
export class ToastService {
  private readonly messages = new Subject<ToastMessage>();
  private readonly snacks = new Subject<SnackRefAdapter>();
  private nextSnackId = 0;

  readonly messages$ = this.messages.asObservable();
  readonly snacks$ = this.snacks.asObservable();

  alert(message: string, options?: ToastOptions): void {
    this.show('alert', message, options);
  }

  alertBottom(message: string, options?: ToastOptions): void {
    this.show('alert-bottom', message, options);
  }

  confirm(message: string, options?: ToastOptions): void {
    this.show('confirm', message, options);
  }

  confirmBottom(message: string, options?: ToastOptions): void {
    this.show('confirm-bottom', message, options);
  }

  /** Opens a snack with the component in it. Either side dismisses it through its handle. */
  toastComponent(componentType: Type<unknown>): SnackRefAdapter {
    const snack = new SnackRefAdapter(this.nextSnackId++, componentType);
    this.snacks.next(snack);
    return snack;
  }

  private show(type: ToastType, message: string, options?: ToastOptions): void {
    this.messages.next({ ...defaults, ...options, message, type });
  }
}
