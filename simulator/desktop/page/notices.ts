/*
 * Shows the scene's notices and reports presses on them to the service process. Each notice gets
 * its element from make, and a click changes nothing here by itself: the notice goes when a later
 * scene no longer has it. Age and the opened list are mere classes on the elements, unknown to the
 * scene.
 */
import type { NoticeView, Scene } from '../scene';
import type { Report } from './desktop';
import { element, Keyed } from './element';

const shownMs = 8000;

/** Notices come in at the corner and retire behind the clock, where they can still be clicked. */
export class Notices {
  readonly box = element('aside', { className: 'notices', ariaLabel: 'Notifications', ariaLive: 'polite' });
  private readonly notices: Keyed<NoticeView, { box: HTMLElement }>;

  constructor(private readonly report: Report) {
    this.notices = new Keyed(this.box, (view) => ({ box: this.make(view) }));
  }

  draw({ notices }: Scene): void {
    this.notices.draw(notices);
  }

  toggle(): void {
    this.box.classList.toggle('all');
  }

  private make({ id, title, body, image, actions }: NoticeView): HTMLElement {
    // Without a number the notice itself was pressed; with one, the action at that index of the
    // view's actions, counted from 0.
    const press = (...action: number[]) => this.report('desktop', 'pressNotice', id, ...action);
    const text = element('button', { className: 'text', onclick: () => press() });
    text.append(element('strong', {}, title), element('span', {}, body));
    const notice = element(
      'article',
      { className: 'notice' },
      image !== undefined && element('img', { src: image, alt: '' }),
      text,
      element('button', {
        className: 'close',
        ariaLabel: 'Dismiss',
        onclick: () => this.report('desktop', 'closeNotice', id),
      }),
      ...actions.map((label, index) => element('button', { onclick: () => press(index) }, label)),
    );
    // The notice only gets another class; its element and its buttons stay in the box.
    setTimeout(() => notice.classList.add('old'), shownMs);
    return notice;
  }
}
