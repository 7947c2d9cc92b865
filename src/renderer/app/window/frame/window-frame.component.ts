/*
 * Draws the title bar and keeps its look in step with the router. Each finished navigation updates
 * the address signal, from which the frame is computed, and the host classes and template follow
 * that. The title comes from two sources, an event and one read at the start, which both write the
 * same signal.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { EventsDescriptor } from '@shared/events';
import { filter, map } from 'rxjs';
import { appBridge } from '../channels/app-bridge';
import { IpcWrapperService } from '../channels/ipc-wrapper.service';
import { frameOf } from './frame-of';

/** The title bar inside the page: it names the window and moves it. The system draws its buttons over it. */
@Component({
  selector: 'app-window-frame',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (frame().isVisible) {
      <div class="spacer"></div>
      <div class="title">
        <img src="assets/icons/app-icon-32.png" alt="" width="16" height="16" />
        <span>{{ windowTitle() }}</span>
      </div>
      <div class="window-buttons"></div>
    }
  `,
  styleUrl: './window-frame.component.css',
  host: {
    role: 'banner',
    'data-tone': 'dark',
    '[class.hidden]': '!frame().isVisible',
    '[class.transparent]': 'frame().isTransparent',
    '[class.darwin]': 'isDarwin()',
  },
})
export class WindowFrameComponent {
  protected readonly isDarwin = signal(false);
  protected readonly windowTitle = signal('Morva Pallex');

  /**
   * Undefined until the first navigation has ended; frameOf then falls back to its default
   * address. Redirects count, so the frame fits the page that is really shown.
   */
  private readonly address = toSignal(
    inject(Router).events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map((event) => event.urlAfterRedirects),
    ),
  );
  protected readonly frame = computed(() => frameOf(this.address()));

  private readonly ipc = inject(IpcWrapperService);

  constructor() {
    // Listening starts before the first read, so a title sent in the meantime isn't missed.
    this.ipc.on(EventsDescriptor.WindowTitleUpdated, (title) => this.windowTitle.set(title));
    void this.readWindow();
  }

  private async readWindow(): Promise<void> {
    const { platform } = appBridge();
    this.isDarwin.set((await platform.getInfo()).platform === 'darwin');
    // An empty answer keeps the title already there, be it the default or one from an event.
    this.windowTitle.set((await platform.getWindowTitle()) || this.windowTitle());
  }
}
