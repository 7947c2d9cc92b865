/*
 * Sets an icon beside whatever content the caller puts inside the element.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IconComponent } from './icon/icon.component';
import { type IconName } from './icon/icons';

/** Something that users should know where they are: `<app-hint icon="warning">…</app-hint>`. */
@Component({
  selector: 'app-hint',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent],
  template: `
    <app-icon [name]="icon()" />
    <div><ng-content /></div>
  `,
  styles: `
    :host {
      display: flex;
      gap: var(--space-3);
      padding: var(--space-4);
      border-radius: var(--radius-md);
      background: var(--accent-soft);
    }
  `,
})
export class HintComponent {
  /**
   * Screen readers skip the icon, so a warning has to be clear from the content as well.
   */
  readonly icon = input<IconName>('info');
}
