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
  // People press faster than the page draws. Enter submits a form only while its button is enabled, and a second press
  // must find the button disabled, or covered by a question, because of the first.
  host: { '(document:keydown.enter)': 'app.tick()', '(document:pointerdown)': 'app.tick()' },
})
export class AppComponent {
  protected readonly app = inject(ApplicationRef);
  protected readonly dialogs = inject(OpenDialogsService);

  constructor() {
    ignoreStrayClicks(document);
  }
}
