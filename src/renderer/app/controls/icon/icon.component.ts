import { ChangeDetectionStrategy, Component, ElementRef, effect, inject, input } from '@angular/core';
import { createElement } from 'lucide';
import { icons, type IconName } from './icons';

/** An icon in the colour and at the size of the text around it. It says nothing that its neighbours don't say. */
@Component({
  selector: 'app-icon',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '',
  styles: `
    :host {
      display: inline-flex;
      flex: none;
      width: 1.25em;
      height: 1.25em;
      vertical-align: -0.25em;
    }
  `,
  host: { 'aria-hidden': 'true' },
})
export class IconComponent {
  readonly name = input.required<IconName>();

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() =>
      host.replaceChildren(
        createElement(icons[this.name()], { width: '100%', height: '100%', 'stroke-width': 1.75 }),
      ),
    );
  }
}
