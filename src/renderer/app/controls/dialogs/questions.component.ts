/*
 * Turns each asked question into an open modal of its own, so that one asked during another lies
 * on top of it. A click on an answer calls `asked.answer`, which takes the entry out of the
 * service's list and resolves the promise of `ask`. The loop then destroys that modal instead of
 * closing it, so it goes without a fade. The first answer carries `data-closes` and is therefore
 * what Escape presses. A question without answers has no such button: it shows a progress bar and
 * stays until it is withdrawn.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ButtonComponent } from '../button/button.component';
import { IconComponent } from '../icon/icon.component';
import { BootstrapModalComponent } from './bootstrap-modal.component';
import { QuestionsService } from './questions.service';

/** Shows what `QuestionsService` is asked to ask. */
@Component({
  selector: 'app-questions',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BootstrapModalComponent, ButtonComponent, IconComponent],
  template: `
    @for (asked of questions.asked(); track asked) {
      @let question = asked.question;
      <bootstrap-modal
        [isOpen]="true"
        [showContent]="!!question.text || !!question.list"
        [showFooter]="question.answers.length > 0"
      >
        <h2 slot="header">
          @if (question.icon; as icon) {
            <app-icon [name]="icon" [class]="icon" />
          }
          {{ question.title }}
        </h2>
        <div slot="content" class="content">
          <!-- Nothing to answer: something is under way, and takes the dialog along. -->
          @if (question.answers.length === 0) {
            <progress [attr.aria-label]="question.title"></progress>
          }
          @for (paragraph of question.text; track $index) {
            <p>{{ paragraph }}</p>
          }
          @if (question.list; as list) {
            <ul>
              @for (item of list; track $index) {
                <li>{{ item }}</li>
              }
            </ul>
          }
          @if (question.more; as more) {
            <p>{{ more }}</p>
          }
        </div>
        <ng-container slot="footer">
          @for (answer of question.answers; track $index; let first = $first) {
            <button
              type="button"
              [appButton]="answer.look ?? 'secondary'"
              [attr.data-closes]="first ? '' : null"
              (click)="asked.answer(answer.value)"
            >
              {{ answer.text }}
            </button>
          }
        </ng-container>
      </bootstrap-modal>
    }
  `,
  styles: `
    h2 {
      display: flex;
      gap: var(--space-2);
    }

    app-icon {
      margin-top: 0.025em;
    }

    .success {
      color: var(--success);
    }

    .exclamation {
      color: var(--danger);
    }

    .content {
      display: grid;
      gap: var(--space-3);
      overflow-wrap: anywhere;
    }

    ul {
      padding-left: var(--space-5);
    }
  `,
})
export class QuestionsComponent {
  /**
   * The template tracks the entries themselves, not their texts: the same question asked twice
   * gives two dialogs, and an answer to one leaves the other as it is.
   */
  protected readonly questions = inject(QuestionsService);
}
