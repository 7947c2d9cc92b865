import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
  signal,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  ActivatedRoute,
  NavigationCancel,
  NavigationEnd,
  NavigationSkipped,
  Router,
  RouterLink,
  RouterLinkActive,
} from '@angular/router';
import { FocusHistoryService } from '../../controls/focus-history.service';
import { IconComponent } from '../../controls/icon/icon.component';
import { type IconName } from '../../controls/icon/icons';
import { UpdatesService } from '../../updates/updates.service';
import { AppSettingsService } from './app-settings.service';
import { SidebarNpsService } from './sidebar-nps.service';

interface NavItem {
  readonly id: string;
  readonly label: string;
  readonly icon: IconName;
  readonly route: string;
  /** Something waits for the user there: a dot for the eye, words for the ear. */
  readonly news?: string;
}

const LEAVING_MS = 450;

/** The main window's navigation. On a child page its items give way to one button that leads back. */
@Component({
  selector: 'sidebar',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent, RouterLink, RouterLinkActive],
  templateUrl: './sidebar.component.html',
  styleUrl: './sidebar.component.css',
  host: { 'data-tone': 'dark' },
})
export class SidebarComponent {
  /** The page needs time for its own animation before it goes. */
  readonly delayOnLeave = input(false, { transform: booleanAttribute });
  /** Back leads to the hosting page itself, not to the page above it. */
  readonly navigateSingleLevel = input(false, { transform: booleanAttribute });

  protected readonly shared = inject(SidebarNpsService);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly updatesCount = toSignal(inject(UpdatesService).updatesCount, { requireSync: true });
  private readonly showFeedback = toSignal(inject(AppSettingsService).showFeedback, { requireSync: true });
  private readonly npsCount = toSignal(this.shared.npsCount, { requireSync: true });
  private readonly focusHistory = inject(FocusHistoryService);
  private readonly isOnChildPage = signal(isChildPage(this.router.url));

  protected readonly isBackDisabled = toSignal(this.shared.isBackDisabled$, { requireSync: true });
  protected readonly showBackButton = computed(() => this.isOnChildPage() && !this.shared.isLeaving());
  protected readonly navItems = computed<readonly NavItem[]>(() => [
    { id: 'device', label: 'Device', icon: 'device', route: '/devices' },
    { id: 'pairing', label: 'Pairing', icon: 'pairing', route: '/pairing' },
    {
      id: 'updates',
      label: 'Updates',
      icon: 'update',
      route: '/updates',
      news: this.updatesCount() > 0 ? 'Updates are waiting' : undefined,
    },
    { id: 'settings', label: 'Settings', icon: 'settings', route: '/settings' },
    ...(this.showFeedback() ? [this.feedbackItem()] : []),
    { id: 'help', label: 'Help', icon: 'help', route: '/help' },
  ]);

  constructor() {
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (event instanceof NavigationEnd) this.arrive();
      // The user stays, or has chosen another device, whose page has the same address.
      if (event instanceof NavigationCancel || event instanceof NavigationSkipped)
        this.shared.isLeaving.set(false);
    });
    effect((onCleanup) => {
      if (!this.shared.isLeaving()) return;
      const timer = setTimeout(() => this.leave(), this.delayOnLeave() ? LEAVING_MS : 0);
      onCleanup(() => clearTimeout(timer));
    });
  }

  private arrive(): void {
    this.shared.isLeaving.set(false);
    this.isOnChildPage.set(isChildPage(this.router.url));
    // A child page takes the focus itself.
    if (!this.isOnChildPage()) this.focusHistory.goBack();
  }

  private leave(): void {
    // The user has chosen another page meanwhile, and gets there.
    if (this.router.currentNavigation()) return;
    void this.router.navigate([this.navigateSingleLevel() ? '.' : '..'], { relativeTo: this.route });
  }

  private feedbackItem(): NavItem {
    const news = this.npsCount() > 0 ? 'Devices are waiting for a rating' : undefined;
    return { id: 'feedback', label: 'Feedback', icon: 'feedback', route: '/feedback', news };
  }
}

const isChildPage = (address: string): boolean => address.lastIndexOf('/') > 0;
