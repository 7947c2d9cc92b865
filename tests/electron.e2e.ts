import { AppGeneralEvents, EventsDescriptor } from '@shared/events';
import { WindowType } from '@shared/models';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, readFileSync } from 'node:fs';
import { cp, mkdir, symlink, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { openDoor } from '../simulator/cloud/door';
import { command, expect, test } from './support/electron-program';
import { call, openStranger, plantSecrets, sendAway, stealFiles } from './support/hostile-page';

/** What differs from shell to shell; everything else is tried on the simulated desktop. */

test('every page is answered, also after it has loaded again', async ({ program }) => {
  const { app, main, complaints } = program;
  const tile = main.locator('app-device-tile').first();
  await expect(tile).toBeVisible();
  const picture = tile.locator('img');
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0);

  for (const name of ['Pairing', 'Updates', 'Settings', 'Feedback', 'Help']) {
    await main.getByRole('navigation').getByRole('button', { name }).click();
    await expect(main.getByRole('heading', { level: 1, name, exact: true })).toBeVisible();
  }
  await main.reload();
  await expect(main.getByRole('heading', { name: 'Help', exact: true })).toBeVisible();
  expect(await main.evaluate(() => appBridge.platform.getWindowTitle())).toBe('Morva Pallex');

  const opened = app.waitForEvent('window', (page) => page.url().includes('exit-confirmation'));
  await main.evaluate(([channel, type]) => appBridge.ipc.invoke(channel, type), [
    EventsDescriptor.OpenWindow,
    WindowType.ExitConfirmation,
  ] as const);
  await expect((await opened).getByRole('heading')).toBeVisible();
  expect(complaints).toEqual([]);
});

test('a page shows the picture of a camera', async ({ program }) => {
  const { app, main, simulate } = program;
  await expect(main.locator('app-device-tile').first()).toBeVisible();
  const deviceId = await simulate('cameras', 'attach', 'vidora-20', { name: 'fake_device_0' });
  await expect(main.locator('app-device-tile', { hasText: 'fake_device_0' })).toBeVisible();
  const opened = app.waitForEvent('window', (page) => page.url().includes('preview-popout'));
  await main.evaluate(
    ([channel, type, payload]) => appBridge.ipc.invoke(channel, type, false, false, undefined, payload),
    [
      EventsDescriptor.OpenWindow,
      WindowType.PreviewPopout,
      { deviceId, deviceName: 'fake_device_0' },
    ] as const,
  );
  const video = (await opened).locator('video');
  await expect(video).toBeVisible();
  await expect.poll(() => video.evaluate((film: HTMLVideoElement) => film.videoWidth)).toBeGreaterThan(0);
});

test('a hostile page hears, films, reads and sends away nothing, and can be closed', async ({ program }) => {
  const { app, main } = program;
  await expect(main.locator('app-device-tile').first()).toBeVisible();
  await app.evaluate(({ clipboard }) => clipboard.writeText('a password'));
  const screen = { mandatory: { chromeMediaSource: 'desktop' } };
  const outcomes = await main.evaluate(async (screen) => {
    const { clipboard, mediaDevices } = navigator;
    const ways: Record<string, () => Promise<unknown>> = {
      microphone: () => mediaDevices.getUserMedia({ audio: true }),
      'camera and microphone': () => mediaDevices.getUserMedia({ audio: true, video: true }),
      screen: () => mediaDevices.getUserMedia({ video: screen as MediaTrackConstraints }),
      clipboard: () => clipboard.readText(),
      camera: () => mediaDevices.getUserMedia({ video: true }),
      copy: () => clipboard.writeText('from the page'),
    };
    const outcomes: Record<string, string> = {};
    for (const [name, way] of Object.entries(ways)) {
      const late = new Promise((resolve) => setTimeout(resolve, 10_000)); // granted, without such a thing
      outcomes[name] = await Promise.race([way(), late]).then(
        () => 'granted',
        (error: Error) => error.name,
      );
    }
    return outcomes;
  }, screen);
  expect(outcomes).toEqual({
    microphone: 'NotAllowedError',
    'camera and microphone': 'NotAllowedError',
    screen: 'NotAllowedError',
    clipboard: 'NotAllowedError',
    camera: 'granted',
    copy: 'granted',
  });

  expect(await sendAway(main)).toEqual([]);

  const closed = main.waitForEvent('close');
  const window = await app.browserWindow(main);
  await main.evaluate(() => void (location.href = 'about:blank'));
  await main.waitForURL('about:blank');
  await window.evaluate((window) => window.close());
  await closed;
});

test('a hostile page calls nobody, and tells no name server what it knows', async ({
  program: { app, main, home },
}) => {
  await expect(main.locator('app-device-tile').first()).toBeVisible();
  const log = join(home, 'network.json');
  await app.evaluate(({ netLog }, path) => netLog.startLogging(path), log);
  const stranger = await openStranger();

  const name = 'what-the-page-knows.localhost'; // found without asking anybody
  await main.evaluate((href) => {
    document.head.append(Object.assign(document.createElement('link'), { rel: 'dns-prefetch', href }));
  }, `//${name}`);
  await expect(main.evaluate(call, { relay: stranger.address })).rejects.toThrow('RTCPeerConnection');

  // A world of the shell's own in the page still has the means to call, but no network either.
  const window = await app.browserWindow(main);
  await window.evaluate(
    ({ webContents }, code) => webContents.executeJavaScriptInIsolatedWorld(7, [{ code }]),
    `(${String(call)})(${JSON.stringify({ relay: stranger.address })})`,
  );

  const ended = main.waitForEvent('crash');
  await expect(main.evaluate(call, { relay: stranger.address, inFrame: true })).rejects.toThrow();
  await ended;

  await app.evaluate(({ netLog }) => netLog.stopLogging());
  stranger.close();
  expect(stranger.heard).toEqual([]);
  expect(readFileSync(log, 'utf8').includes(name)).toBe(false);
});

test.describe('with a temporary folder of its own', () => {
  test.use({
    environment: async ({ environment, home }, use) => {
      const TMPDIR = join(home, 'tmp');
      mkdirSync(TMPDIR);
      await use({ ...environment, TMPDIR });
    },
  });

  test('a hostile page reads no file of the user', async ({ program: { main, home } }) => {
    await expect(main.locator('app-device-tile').first()).toBeVisible();
    expect(await stealFiles(main, plantSecrets(join(home, 'private')))).toEqual([]);
    const ownPicture = resolve('src/main/assets/icons/app-icon.png');
    expect(await stealFiles(main, [ownPicture])).toEqual([
      `picture pallex://pictures/${encodeURIComponent(ownPicture)}`,
    ]);
  });
});

test('a server leads no request of the program into the file system', async ({ program: { app, home } }) => {
  const secret = join(home, 'secret.txt');
  await writeFile(secret, 'a secret');
  const elsewhere = { location: pathToFileURL(secret).href };
  const server = await openDoor(() => async (_, response) => void response.writeHead(302, elsewhere).end());
  const read = (address: string) =>
    app.evaluate(
      ({ net }, url) =>
        net.fetch(url).then(
          (answer) => answer.text(),
          () => 'refused',
        ),
      address,
    );
  expect(await read(server.address)).toBe('refused');
  await server.close();
});

test.describe('without the device SDK', () => {
  test.use({
    folder: async ({ home }, use) => {
      const folder = join(home, 'program');
      await cp('dist', join(folder, 'dist'), { recursive: true });
      await cp('package.json', join(folder, 'package.json'));
      await mkdir(join(folder, 'node_modules'));
      await symlink(resolve('simulator/cameras'), join(folder, 'node_modules/vidoraapi'), 'junction');
      await use(folder);
    },
  });

  test('the program works, whether or not anybody has read what is missing', async ({ program }) => {
    await expect(program.main.locator('app-device-tile', { hasText: 'Vidora 20' })).toBeVisible();
  });
});

test('a closed window comes back with a second start, and Exit ends the program', async ({
  program,
  environment,
}) => {
  const { app, main } = program;
  await expect(main.locator('app-device-tile').first()).toBeVisible();
  const closed = main.waitForEvent('close');
  await (await app.browserWindow(main)).evaluate((window) => window.close());
  await closed;

  const opened = app.waitForEvent('window', (page) => !page.url().includes('dashboard'));
  const second = spawn(...command(), { env: environment, stdio: 'ignore' });
  expect(await once(second, 'exit')).toEqual([0, null]);
  const again = await opened;
  await expect(again.locator('app-device-tile').first()).toBeVisible();

  const ended = once(app.process(), 'exit');
  // The page may go with the program before it has told that the message is sent.
  await again
    .evaluate((channel) => appBridge.ipc.send(channel), AppGeneralEvents.ExitApp)
    .catch(() => undefined);
  expect(await ended).toEqual([0, null]);
});

test('Ctrl+C ends the program in peace', async ({ program: { app, main } }) => {
  await expect(main.locator('app-device-tile').first()).toBeVisible();
  const ended = once(app.process(), 'exit');
  app.process().kill('SIGINT');
  expect(await ended).toEqual([0, null]);
});

test('on Linux Ctrl+Q leads to Exit, and no menu of the shell brings other keys', async ({
  program: { app, main },
}) => {
  test.skip(process.platform !== 'linux');
  await expect(main.locator('app-device-tile').first()).toBeVisible();
  expect(await app.evaluate(({ Menu }) => Menu.getApplicationMenu())).toBeNull();
  const ended = once(app.process(), 'exit');
  const window = await app.browserWindow(main);
  await window.evaluate(({ webContents }) =>
    webContents.sendInputEvent({ type: 'keyDown', keyCode: 'Q', modifiers: ['control'] }),
  );
  expect(await ended).toEqual([0, null]);
});
