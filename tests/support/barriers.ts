import { type Page } from '@playwright/test';
import { WindowType } from '@shared/models';
import axe from 'axe-core';

/** What keeps people from using a window's page, in the words of axe. */
export async function barriers(desktop: Page, window = WindowType.Main): Promise<string[]> {
  const page = desktop.frame({ name: window });
  if (!page) throw new Error(`There is no window "${window}"`);
  await page.evaluate(settled);
  await page.evaluate(axe.source);
  const { violations } = await page.evaluate(() =>
    (globalThis as unknown as { axe: typeof axe }).axe.run(document, { resultTypes: ['violations'] }),
  );
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ help, nodes }) => `${help}: ${nodes.map(({ target }) => target.join(' ')).join(', ')}`);
}

/**
 * Text that still fades in has too little contrast for a moment. Spinners and what follows the scroll position never end
 * and aren't waited for.
 */
async function settled(): Promise<void> {
  const moving = () =>
    document
      .getAnimations()
      .filter(
        ({ effect, playState, timeline }) =>
          playState === 'running' &&
          timeline === document.timeline &&
          effect?.getTiming().iterations !== Infinity,
      );
  const frame = () => new Promise(requestAnimationFrame);
  // What ends may begin something else.
  for (let quiet = 0; quiet < 3; quiet++) {
    const animations = moving();
    if (animations.length) quiet = 0;
    await Promise.allSettled(animations.map(({ finished }) => finished));
    await frame();
  }
}
