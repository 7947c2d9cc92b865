import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  Injector,
  afterNextRender,
  booleanAttribute,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, GuardsCheckEnd, Router, RouterLink, RouterLinkActive } from '@angular/router';
import { filter } from 'rxjs';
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

const STEP_MS = 30;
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
  readonly leaving = output<void>();

  protected readonly shared = inject(SidebarNpsService);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly updatesCount = toSignal(inject(UpdatesService).updatesCount, { requireSync: true });
  private readonly showFeedback = toSignal(inject(AppSettingsService).showFeedback, { requireSync: true });
  private readonly npsCount = toSignal(this.shared.npsCount, { requireSync: true });
  private readonly injector = inject(Injector);
  private isGone = false;

  protected readonly isBackDisabled = toSignal(this.shared.isBackDisabled$, { requireSync: true });
  protected readonly showBackButton = signal(false);
  protected readonly hiddenItems = signal<ReadonlySet<string>>(new Set());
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
    this.router.events
      .pipe(
        // A page with unsaved edits may not let go.
        filter((event) => event instanceof GuardsCheckEnd),
        filter(({ shouldActivate }) => shouldActivate),
        takeUntilDestroyed(),
      )
      .subscribe((event) => this.animateItems(isChildPage(event.urlAfterRedirects)));
    this.shared.back$.pipe(takeUntilDestroyed()).subscribe(() => this.goBack());
    inject(DestroyRef).onDestroy(() => (this.isGone = true));
    afterNextRender(() => this.takeOverFocus());
  }

  protected goBack(): void {
    this.leaving.emit();
    this.shared.isLeaving();
    const current = this.navItems().find(({ route }) => this.router.url.startsWith(route));
    this.animateItems(false, () => focusIfLost(current?.id));
    setTimeout(() => this.leave(), this.delayOnLeave() ? LEAVING_MS : 0);
  }

  private leave(): void {
    // The user has chosen another page meanwhile, and stays there.
    if (this.isGone) return;
    void this.router.navigate([this.navigateSingleLevel() ? '.' : '..'], { relativeTo: this.route });
  }

  private takeOverFocus(): void {
    focusIfLost(this.shared.focusedItem);
    this.shared.focusedItem = undefined;
  }

  /**
   * Items go and come one after another; the back button comes with the last and leaves with the first. `done` follows
   * when all of them are shown.
   */
  private animateItems(back: boolean, done?: () => void): void {
    const items = this.navItems();
    items.forEach(({ id }, index) =>
      setTimeout(() => {
        if (!back) this.showBackButton.set(false);
        this.hiddenItems.update((hidden) => (back ? new Set([...hidden, id]) : without(hidden, id)));
        if (index < items.length - 1) return;
        this.showBackButton.set(back);
        if (done && !this.isGone) afterNextRender(done, { injector: this.injector });
      }, STEP_MS * index),
    );
  }

  private feedbackItem(): NavItem {
    const news = this.npsCount() > 0 ? 'Devices are waiting for a rating' : undefined;
    return { id: 'feedback', label: 'Feedback', icon: 'feedback', route: '/feedback', news };
  }
}

const isChildPage = (address: string): boolean => address.lastIndexOf('/') > 0;

const without = (ids: ReadonlySet<string>, id: string): ReadonlySet<string> =>
  new Set([...ids].filter((other) => other !== id));

/** The button that had the focus may have gone with its page. */
function focusIfLost(id: string | undefined): void {
  if (id && document.activeElement === document.body) document.getElementById(id)?.focus();
}
