import AxeBuilder from '@axe-core/playwright';
import { type Page } from '@playwright/test';
import { WindowType } from '@shared/models';

/** What keeps people from using a window's page, in the words of axe. */
export async function barriers(desktop: Page, window = WindowType.Main): Promise<string[]> {
  await settled(desktop);
  const { violations } = await new AxeBuilder({ page: desktop })
    .include({ fromFrames: [`iframe[name="${window}"]`, 'html'] })
    .analyze();
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ help, nodes }) => `${help}: ${nodes.map(({ target }) => target.join(' ')).join(', ')}`);
}

const QUIET_CHECKS = 4;

/**
 * Text that still fades in has too little contrast for a moment. Spinners and what follows the scroll position never end
 * and aren't waited for.
 */
async function settled(page: Page): Promise<void> {
  const isMoving = () =>
    document
      .getAnimations()
      .some(
        ({ effect, playState, timeline }) =>
          playState === 'running' &&
          timeline === document.timeline &&
          effect?.getTiming().iterations !== Infinity,
      );
  for (let quiet = 0, checks = 0; quiet < QUIET_CHECKS && checks < 50; checks++) {
    const moving = await Promise.all(
      page.frames().map((frame) => frame.evaluate(isMoving).catch(() => false)),
    );
    quiet = moving.includes(true) ? 0 : quiet + 1;
    await page.waitForTimeout(100);
  }
}
