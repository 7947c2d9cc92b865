import { ApplicationRef, ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { OpenDialogsService } from './controls/dialogs/open-dialogs.service';
import { QuestionsComponent } from './controls/dialogs/questions.component';
import { ignoreStrayClicks } from './controls/stray-clicks';
import { ToastComponent } from './controls/toasts/toast.component';
import { WindowFrameComponent } from './window/frame/window-frame.component';

/** Every window shows this page; its address decides what stands in the outlet. */
@Component({
  selector: 'app-root',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [QuestionsComponent, RouterOutlet, ToastComponent, WindowFrameComponent],
  template: `
    <app-window-frame />
    <div class="page" [inert]="dialogs.any()"><router-outlet /></div>
    <app-questions />
    <app-toast />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      height: 100%;
    }

    .page {
      flex: 1;
      min-height: 0;
    }
  `,
  // Enter submits a form only while its button is enabled, and fast typists press it before that has been drawn.
  host: { '(document:keydown.enter)': 'app.tick()' },
})
export class AppComponent {
  protected readonly app = inject(ApplicationRef);
  protected readonly dialogs = inject(OpenDialogsService);

  constructor() {
    ignoreStrayClicks(document);
  }
}
