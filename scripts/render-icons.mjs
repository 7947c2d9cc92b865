// Renders pictures from their drawings, for those who take no SVG: tray, notices, the device SDK and the pages' icons.
import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { chromium } from '@playwright/test';
import { findBrowser } from './browser.mjs';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));

const program = 'src/main/assets/icons';
const pages = 'src/renderer/assets/icons';
const devices = 'simulator/devices/pictures';
const cloud = 'simulator/cloud/pictures';
const rooms = 'src/renderer/assets/images/room-boundary';
const appIcon = `${program}/app-icon.svg`;

/** Every drawing of a folder, beside itself. */
const beside = (folder, size, isMeant = () => true) =>
  readdirSync(folder)
    .filter((file) => file.endsWith('.svg') && isMeant(file))
    .map((file) => ({ drawing: `${folder}/${file}`, to: `${folder}/${file.replace('.svg', '.png')}`, size }));

/** The number of waiting updates, to be laid over the tray's icon. */
const badge = (count) => `<svg viewBox="0 0 64 64">
  <circle cx="46" cy="46" r="17" fill="#ff4848" stroke="#232d35" stroke-width="2" />
  <text x="46" y="55" fill="#fff" font-family="sans-serif" font-size="26" font-weight="700" text-anchor="middle">${count}</text>
</svg>`;

const pictures = [
  ...beside(program, 128),
  { drawing: appIcon, to: `${program}/app-icon.png`, size: 64 },
  { drawing: appIcon, to: `${pages}/app-icon.png`, size: 64 },
  { drawing: appIcon, to: `${pages}/app-icon-32.png`, size: 32 },
  ...beside(pages, 640, (file) => file.includes('Device')),
  ...[1, 2, 3, 4, 5, 6, 7, 8, 9].map((n) => ({ svg: badge(n), to: `${pages}/fu_label_${n}.png`, size: 64 })),
  ...beside('src/renderer/assets/images', 640, (file) => file.startsWith('earbuds')),
  ...beside(rooms, 640, (file) => file.startsWith('no-template')),
  {
    drawing: `${rooms}/room-boundary-define-instructions-room.svg`,
    to: `${rooms}/room-boundary-define-instructions-room.jpg`,
    size: 1024,
  },
  ...beside(devices, 640),
  ...beside(cloud, 640),
];

const browser = await chromium.launch({ executablePath: findBrowser() });
const page = await browser.newPage();
for (const { drawing, svg = readFileSync(drawing, 'utf8'), to, size } of pictures) {
  await page.setViewportSize({ width: size, height: size });
  await page.setContent(`<style>body{margin:0}svg{display:block;width:100vw}</style>${svg}`);
  await page.locator('svg').screenshot({ path: to, omitBackground: true });
}
await browser.close();
