// Renders the pictures of the service process from their drawings: the system's tray and notices take no SVG.
import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { chromium } from 'playwright-core';
import { findBrowser } from './browser.mjs';

const folder = fileURLToPath(new URL('../src/main/assets/icons/', import.meta.url));
const sizeOf = (name) => (name === 'app-icon.svg' ? 64 : 128);

const browser = await chromium.launch({ executablePath: findBrowser() });
const page = await browser.newPage();
for (const name of readdirSync(folder).filter((file) => file.endsWith('.svg'))) {
  const size = sizeOf(name);
  await page.setViewportSize({ width: size, height: size });
  await page.setContent(
    `<style>body{margin:0}svg{display:block}</style>${readFileSync(folder + name, 'utf8')}`,
  );
  await page.screenshot({ path: folder + name.replace('.svg', '.png'), omitBackground: true });
}
await browser.close();
