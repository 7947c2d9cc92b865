/*
 * Turns a title into a button that opens and closes the content under it. A click flips one
 * signal, from which the template builds or removes the body, and after the render that follows
 * the host element goes to `showUnfolded`.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  Injector,
  TemplateRef,
  afterNextRender,
  contentChild,
  inject,
  input,
  signal,
} from '@angular/core';
import { IconComponent } from '../../controls/icon/icon.component';
import { showUnfolded } from '../../controls/show-unfolded';

/**
 * Shared by all topics, so that each gets an id of its own: the first is `help-topic-1`, the
 * second `help-topic-2`.
 */
let count = 0;

/** A topic that opens and closes; what it holds, in an `ng-template`, is built when it opens. */
@Component({
  selector: 'app-help-topic',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent, NgTemplateOutlet],
  template: `
    <h2>
      <button
        type="button"
        [class.active]="isExpanded()"
        [attr.aria-expanded]="isExpanded()"
        [attr.aria-controls]="isExpanded() ? bodyId : null"
        (click)="toggle()"
      >
        <span class="circle"><app-icon name="chevron-down" /></span>
        {{ title() }}
      </button>
    </h2>
    @if (isExpanded()) {
      <div class="body" [id]="bodyId"><ng-container [ngTemplateOutlet]="body()" /></div>
    }
  `,
  styleUrl: './help-topic.component.css',
})
export class HelpTopicComponent {
  readonly title = input.required<string>();

  protected readonly isExpanded = signal(false);
  protected readonly bodyId = `help-topic-${++count}`;
  /**
   * Read only while the topic is open, so a topic without an `ng-template` throws at its first
   * opening, not before.
   */
  protected readonly body = contentChild.required(TemplateRef);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  protected toggle(): void {
    this.isExpanded.update((isExpanded) => !isExpanded);
    // The body is in the DOM only after the next render. A click runs outside an injection
    // context, hence the injector.
    afterNextRender(() => showUnfolded(this.host), { injector: this.injector });
  }
}
