type Child = Node | string | undefined | false;

/** Makes an element: `element('button', { className: 'quiet', onclick: close }, 'Close')`. */
export function element<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]> = {},
  ...children: Child[]
): HTMLElementTagNameMap[Tag] {
  const made = Object.assign(document.createElement(tag), properties);
  made.append(...children.filter((child) => child !== undefined && child !== false));
  return made;
}

/** Keeps one element for each of the views, in their order: what a person types into one survives a new picture. */
export class Keyed<View extends { readonly id: number }, Shown extends { readonly box: HTMLElement }> {
  private readonly shown = new Map<number, Shown>();

  constructor(
    private readonly parent: HTMLElement,
    private readonly make: (view: View) => Shown,
    private readonly update: (shown: Shown, view: View, index: number) => void = () => undefined,
  ) {}

  draw(views: readonly View[]): void {
    const ids = new Set(views.map(({ id }) => id));
    for (const [id, { box }] of this.shown) {
      if (ids.has(id)) continue;
      box.remove();
      this.shown.delete(id);
    }
    views.forEach((view, index) => this.update(this.shown.get(view.id) ?? this.add(view), view, index));
  }

  private add(view: View): Shown {
    const shown = this.make(view);
    this.shown.set(view.id, shown);
    this.parent.append(shown.box);
    return shown;
  }
}
