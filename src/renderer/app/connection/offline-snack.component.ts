/*
 * Shows the state of the connection in a notice and lets the user try again, read help or go to
 * the updates. The pushed status, a running retry and the kind of installation flow into
 * connectionState, which picks the notice to draw. Effects follow these signals to keep the focus,
 * set the colour variant, enlarge a minimized notice and close it after good news. A retry reports
 * nothing itself: its outcome arrives as a new status.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  computed,
  effect,
  inject,
  resource,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter, map } from 'rxjs';
import { BusyComponent } from '../controls/busy.component';
import { ButtonComponent } from '../controls/button/button.component';
import { BootstrapModalComponent } from '../controls/dialogs/bootstrap-modal.component';
import { FocusHistoryService } from '../controls/focus-history.service';
import { IconComponent } from '../controls/icon/icon.component';
import { LoggingService } from '../window/logging.service';
import { SnackCardComponent } from '../controls/toasts/snack-card.component';
import { SnackInjectionToken } from '../controls/toasts/snack-ref-adapter';
import { SnackStore } from '../controls/toasts/snack-store';
import { UpdatesService } from '../updates/updates.service';
import { ConnectionService } from './connection.service';
import { connectionState, notices } from './connection-state';

const GOOD_NEWS_MS = 2000;
const RETRY_MS = 4000;

/** Tells that the management service can't be reached, or why it is of no use, and what the user can do. */
@Component({
  selector: 'app-offline-snack',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, BusyComponent, ButtonComponent, IconComponent, SnackCardComponent],
  providers: [SnackStore],
  templateUrl: './offline-snack.component.html',
  styleUrl: './offline-snack.component.css',
})
export class OfflineSnackComponent {
  protected readonly snack = inject(SnackStore);
  private readonly connection = inject(ConnectionService);
  private readonly updates = inject(UpdatesService);
  private readonly log = inject(LoggingService);
  private readonly router = inject(Router);
  private readonly ref = inject(SnackInjectionToken);

  protected readonly isRetrying = signal(false);
  protected readonly displayOfflineHelp = signal(false);
  /**
   * The router doesn't repeat past events, so the initial value has to come from the current url;
   * the notice may open long after the last navigation.
   */
  protected readonly isOnUpdatesPage = toSignal(
    this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map(() => this.router.url === '/updates'),
    ),
    { initialValue: this.router.url === '/updates' },
  );

  /**
   * The subject replays its last status, so a notice that opens after the message still gets it.
   */
  private readonly status = toSignal(this.connection.onlineStatus);
  /** An installation that can't tell counts as managed. */
  private readonly isManaged = resource({
    // The catch also keeps the resource from ending in an error, which would leave isStandalone
    // undefined and the notice at 'offline' for good.
    loader: () => this.connection.getIsOndrixManaged().catch(() => true),
  });

  protected readonly connectionState = computed(() =>
    connectionState({
      status: this.status(),
      isRetrying: this.isRetrying(),
      isStandalone: this.isManaged.hasValue() ? !this.isManaged.value() : undefined,
    }),
  );
  protected readonly notice = computed(() => notices[this.connectionState()]);

  constructor() {
    const host: HTMLElement = inject(ElementRef).nativeElement;
    const focusHistory = inject(FocusHistoryService);
    // "Try again" goes as soon as it is pressed, as other buttons do when the state changes.
    effect(() => {
      // Read only so that the effect runs again when the notice changes.
      this.notice();
      // Without this check, a change of state would pull the focus away from whatever the user is
      // doing on the page.
      if (host.contains(document.activeElement)) focusHistory.goBack();
    });
    effect(() => {
      this.ref.variant = this.notice().icon === 'danger' ? 'danger' : undefined;
    });
    // Whoever made it small wants to hear of a change, though.
    effect(() => {
      // Also read only as a trigger. It covers the retry as well, since 'reconnecting' is a state
      // of its own.
      this.connectionState();
      this.snack.enlarge();
    });
    effect((onCleanup) => {
      // This looks at the pushed status and not at the combined state, so the notice closes even
      // if the kind of installation is still unknown.
      if (this.status() !== 'online') return;
      this.closeHelpSection();
      const dismissal = setTimeout(() => this.ref.dismiss(), GOOD_NEWS_MS);
      // Runs when the status changes or the notice is destroyed. If the connection is lost 1500 ms
      // after it came back, the timer with 500 ms left is cleared and the notice stays.
      onCleanup(() => clearTimeout(dismissal)); // the good news didn't last
    });
  }

  protected async retryConnection(): Promise<void> {
    this.closeHelpSection();
    this.isRetrying.set(true);
    // The state lasts the full 4 seconds even if the question fails sooner: after a failure at 1
    // second the notice says "Trying to reconnect" for 3 more. Only 'online' shows through
    // earlier.
    setTimeout(() => this.isRetrying.set(false), RETRY_MS);
    try {
      // Any question to the cloud tells whether it can be reached again.
      await this.updates.checkCloudForUpdate();
    } catch (error) {
      // A failure is only logged, because the notice returns to the pushed status by itself when
      // the retry time is over.
      this.log.warn('offline-snack.component', 'The retry failed', error);
    }
  }

  protected openHelpSection(): void {
    this.displayOfflineHelp.set(true);
  }

  protected closeHelpSection(): void {
    this.displayOfflineHelp.set(false);
  }

  protected gotoUpdates(): void {
    void this.router.navigateByUrl('/updates');
  }
}
