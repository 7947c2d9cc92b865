import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
  linkedSignal,
} from '@angular/core';

const fileOf = (name: string): string => `assets/icons/svg/${name}.svg`;

/** An empty name leaves the drawing as it was. */
const keepingLast = (name: () => string | undefined) =>
  linkedSignal<string | undefined, string | undefined>({
    source: name,
    computation: (next, previous) => next || previous?.value,
  });

/**
 * A drawing with colours of its own, from `assets/icons/svg`: as a picture, sized by the caller, or as a symbol of its
 * file, at a given size. For the icons of buttons and texts there is `app-icon`.
 */
@Component({
  selector: 'app-svg-icon',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (useSvgElement()) {
      <svg aria-hidden="true" [attr.width]="width()" [attr.height]="height()">
        <use [attr.href]="reference()" />
      </svg>
    } @else if (picture(); as picture) {
      <img [src]="picture" [alt]="svgIcon() ?? ''" />
    }
  `,
  styles: `
    :host {
      display: inline-block;
    }

    img,
    svg {
      display: block;
    }

    img {
      width: 100%;
    }
  `,
})
export class SvgIconComponent {
  readonly svgIcon = input<string>();
  readonly svgPath = input<string>();
  readonly useSvgElement = input(false, { transform: booleanAttribute });
  readonly width = input<number>();
  readonly height = input<number>();

  private readonly icon = keepingLast(this.svgIcon);
  private readonly symbol = keepingLast(this.svgPath);
  protected readonly picture = computed(() => {
    const icon = this.icon();
    return icon && fileOf(icon);
  });
  protected readonly reference = computed(() => {
    const symbol = this.symbol();
    return symbol && `${fileOf(symbol)}#${symbol}`;
  });
}
