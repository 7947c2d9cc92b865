import AxeBuilder from '@axe-core/playwright';
import { type Page } from '@playwright/test';

/** What keeps people from using a window's page, in the words of axe. */
export async function barriers(desktop: Page, window = 'Main'): Promise<string[]> {
  const { violations } = await new AxeBuilder({ page: desktop })
    .include({ fromFrames: [`iframe[name="${window}"]`, 'html'] })
    .analyze();
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ help, nodes }) => `${help}: ${nodes.map(({ target }) => target.join(' ')).join(', ')}`);
}
