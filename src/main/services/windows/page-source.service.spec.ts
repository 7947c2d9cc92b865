/*
 * Asks the page source for addresses and compares its answers with files in a temporary folder:
 * what a page may have comes back with status 200 and the file's text, the rest with 404. The
 * files, the links and the program's paths are set up while the module loads, before a test runs,
 * and the folder is removed after the last one.
 */
import { app } from 'electron';
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import { PageSourceService } from './page-source.service';

const root = mkdtempSync(join(tmpdir(), 'page-source-'));
const at = (path: string) => join(root, path);
app.setPath('userData', at('data'));
app.setPath('temp', at('temp'));
const source = new PageSourceService({ sdkResourcePath: at('SDK/Resources/') }, at('pages'));
afterAll(() => rmSync(root, { recursive: true, force: true }));

/**
 * The name pages-old begins like pages, so a bare comparison of how the paths begin would take its
 * file for one of the pages.
 */
const files = ['pages/index.html', 'pages/a b.js', 'pages-old/x.js', 'secret.json', 'private/x.png']
  .concat('data/x.PNG', 'data/settings.json', 'temp/x.svg', 'SDK/Resources/1/x.png', 'SDK/sdk.png')
  .map(at);
for (const file of files) {
  mkdirSync(dirname(file), { recursive: true });
  // Each file holds its own full path, so the text of an answer tells which file was read.
  writeFileSync(file, file);
}
// These links pass by their own names but not by their targets: a file outside the pages, a file
// that is no picture, and a folder outside the temp folder.
symlinkSync(at('secret.json'), at('pages/link.js'));
symlinkSync(at('data/settings.json'), at('data/link.png'));
symlinkSync(at('private'), at('temp/folder'));

const page = (path: string) => `pallex://pages/${path}`;
const picture = (path: string) => `pallex://pictures/${encodeURIComponent(at(path))}`;

it.each([
  [page(''), 'pages/index.html'],
  [page('?x=1#/devices'), 'pages/index.html'],
  [page('a%20b.js'), 'pages/a b.js'],
  [picture('data/x.PNG'), 'data/x.PNG'],
  [picture('temp/x.svg'), 'temp/x.svg'],
  [picture('SDK/Resources/1/x.png'), 'SDK/Resources/1/x.png'],
])('answers %s with %s', async (address, file) => {
  const answer = await source.answer(address);
  expect([answer.status, await answer.text()]).toEqual([200, at(file)]);
});

it.each([
  page('missing.js'),
  page('..%2fsecret.json'),
  page('..%2fpages-old%2fx.js'),
  page('%2e%2e%2fsecret.json'),
  page('..%5csecret.json'),
  page(encodeURIComponent(at('secret.json'))),
  page('link.js'),
  page('%'),
  page('index.html%00'),
  picture('data/settings.json'),
  picture('data/link.png'),
  picture('data/../private/x.png'),
  picture('temp/folder/x.png'),
  picture('SDK/sdk.png'),
  picture('private/x.png'),
  'pallex://pictures/',
  'pallex://elsewhere/index.html',
  'no address',
])('has nothing at %s', async (address) => {
  expect((await source.answer(address)).status).toBe(404);
});
