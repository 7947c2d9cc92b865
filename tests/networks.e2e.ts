/*
 * Drives the network dialogs of a simulated room camera, from joining a wireless network to
 * logging in on a guarded one and reaching a management service through a proxy. The settings
 * fixture opens the camera's settings and hands each test an object of helpers that act on the
 * dialog shown last. A test arms the simulator first, with a guarded cable or a call that fails or
 * stalls, then works the dialog as a user would and reads the outcome from its text. The order
 * matters, since an armed failure hits the next call of that name.
 */
import { type FrameLocator, type Page } from '@playwright/test';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { barriers } from './support/barriers';
import { type DevicePage } from './support/device-page';
import { type Program, expect, test as base } from './support/program';

const certificateFile = (name: string) => join('simulator/devices/certificates', `${name}.pem`);

/** The dialogs about the network of a room camera. */
function networkDialogs(camera: DevicePage, desktop: Page, mainWindow: FrameLocator) {
  // A locator is looked up anew at each use, so this one follows along when a dialog opens over
  // another or takes its place. Helpers built once therefore stay usable through a whole test.
  const dialog = mainWindow.getByRole('dialog').last();
  // Without the exact match, a short label such as "URL" would also fit a longer label that
  // contains it, and fill refuses a locator that matches several fields.
  const field = (label: string) => dialog.getByLabel(label, { exact: true });
  return {
    id: camera.id,
    dialog,
    field,
    configure: (row: string) => camera.row(row).click(),
    choose: camera.choose,
    // A loose match would let "Connect" also find "Disconnect". Where two buttons share the very
    // same name, the first in the document is pressed.
    press: (name: string) => dialog.getByRole('button', { name, exact: true }).first().click(),
    // Fills the fields one after the other, in the order in which the entries are written. What a
    // field held before is replaced, so a second attempt needs no clearing.
    enter: async (entries: Record<string, string>) => {
      for (const [label, text] of Object.entries(entries)) await field(label).fill(text);
    },
    /** A wired network says nothing: the page gives it a while to let the camera in. */
    async expectRefusal(text: string): Promise<void> {
      // The clock is installed once, outside the retried block. Each round then moves the page's
      // time on by 5 seconds and allows the alert 500 ms of real time, so three rounds cover at
      // least 15 seconds for the page in a fraction of that.
      await desktop.clock.install();
      await expect(async () => {
        await desktop.clock.fastForward(5_000);
        await expect(dialog.getByRole('alert').first()).toContainText(text, { timeout: 500 });
      }).toPass();
    },
    // Compares with an empty list instead of a count, so that a failure prints what was found.
    expectNoBarriers: async () => expect(await barriers(desktop)).toEqual([]),
  };
}

type NetworkDialogs = ReturnType<typeof networkDialogs>;

/** With the settings of a room camera open. */
const test = base.extend<{ settings: NetworkDialogs }>({
  // Everything before the call of use is set-up, so a test that asks for settings starts with the
  // camera attached and its settings open.
  settings: async ({ openDevice, desktop, mainWindow }, use) => {
    const camera = await openDevice('vidora-50');
    await camera.openSettings();
    await use(networkDialogs(camera, desktop, mainWindow));
  },
});
test.use({ env: { SIMULATED_DEVICES: '' } });

test('a room camera joins a wireless network once the password is right, also a hidden one', async ({
  settings,
  desktop,
}) => {
  const { dialog, field, choose, configure, press, enter, expectNoBarriers } = settings;
  await choose('Network type', 'WiFi');
  await configure('Network settings');
  // A network that the camera can't join is still listed, and the reason has to reach a screen
  // reader as the description of its button.
  await expect(dialog.getByRole('button', { name: 'Ostrel Guest' })).toHaveAccessibleDescription(
    /can only connect to a supported secure Wi-Fi network/,
  );
  await expectNoBarriers();
  await press('Meeting Rooms');
  await press('Connect');
  await enter({ Password: 'a wrong one' });
  await desktop.keyboard.press('Enter');
  await expect(dialog.getByText('Authentication failed. Verify your password and try again.')).toBeVisible();
  // The refused password stays in its field and has the focus, so that it can be corrected without
  // reaching for it again.
  await expect(field('Password')).toHaveValue('a wrong one');
  await expect(field('Password')).toBeFocused();
  await expectNoBarriers();

  await enter({ Password: 'welcome-in' });
  await press('Connect');
  await expect(dialog).toContainText('A connection to the Wi-Fi network has been established.');
  await press('OK');
  await configure('Network settings');
  await expect(dialog).toContainText('WPA2-Personal');

  await press('Edit');
  // A hidden network isn't there to be picked, so its name and its kind of security are given by
  // hand before the password counts.
  await press('Add wireless network');
  await enter({ 'Network SSID': 'Board Room' });
  await choose('Security', 'WPA2-Personal');
  await enter({ Password: 'a wrong one' });
  await press('Connect');
  await expect(dialog.getByText('Authentication failed. Verify your password and try again.')).toBeVisible();
  await enter({ Password: 'welcome-in' });
  await expectNoBarriers();
  await press('Connect');
  await expect(dialog).toContainText('A connection to the Wi-Fi network has been established.');
});

// Two networks with two tests each make four tests. The function is declared inside the loop
// because it reads the network of its round.
for (const network of ['Wi-Fi', 'Ethernet']) {
  /** Up to where the camera has to say who it is. */
  async function openLogin(settings: NetworkDialogs, program: Program) {
    // The guard has to be up before the dialog connects, or no login would be asked for. A wired
    // camera is asked as soon as its network settings open, while a wireless one first has to pick
    // a network.
    await program.simulate('devices', 'guardCable', settings.id, true);
    if (network === 'Wi-Fi') await settings.choose('Network type', 'WiFi');
    await settings.configure('Network settings');
    if (network === 'Wi-Fi') {
      await settings.press('Ostrel Office');
      await settings.press('Connect');
    }
    // Nothing is awaited here: the text doesn't exist yet, and the caller looks for it once the
    // login has been sent.
    return settings.dialog.getByText(`A connection to the ${network} network has been established.`);
  }

  test(`a guarded ${network} network takes a login`, async ({ settings, program, desktop }) => {
    const { choose, enter } = settings;
    const success = await openLogin(settings, program);
    await choose('EAP method', 'MSCHAPv2 (credentials)');
    await enter({ Username: 'room', Password: 'welcome-in' });
    await desktop.keyboard.press('Enter');
    await expect(success).toBeVisible();
  });

  test(`a guarded ${network} network takes the certificate that it has signed for the camera`, async ({
    settings,
    program,
    desktop,
  }) => {
    const { id, dialog, choose, press, enter, expectRefusal, expectNoBarriers } = settings;
    const success = await openLogin(settings, program);
    await choose('EAP method', 'Certificate');
    // The failure is used up by one call. The first press of the button shows the alert, and the
    // second gets the file.
    await program.simulate('devices', 'failNext', id, 'getCertificateSigningRequestAsync');
    await press('Download file');
    await expect(dialog.getByRole('alert')).toContainText(
      'while downloading the Certificate Signing Request',
    );
    await press('Download file');
    const request = join(program.home, 'request.csr');
    await desktop.getByLabel('Path').fill(request);
    await desktop.keyboard.press('Enter');
    // The file appears some time after the key press. Until then reading it fails, which counts as
    // an empty text that doesn't match, so the poll goes on.
    await expect
      .poll(() => readFile(request, 'utf8').catch(() => ''))
      .toMatch(/^-----BEGIN CERTIFICATE REQUEST/);
    await expect(dialog).not.toContainText('An error occurred');
    await press('Copy to clipboard');
    await expect(dialog.getByText('Copied')).toBeVisible();
    // The list must have exactly one entry: one copy was made, and it equals the downloaded file
    // to the letter.
    expect(await program.simulate('desktop', 'recorded', 'clipboard.writeText')).toMatchObject([
      { args: [await readFile(request, 'utf8')] },
    ]);
    await expectNoBarriers();

    await dialog.getByText('Step 2', { exact: true }).click();
    await enter({ 'Enter certificate code': await readFile(certificateFile('stranger'), 'utf8') });
    await press('Connect');
    await expectRefusal('Authentication failed. Verify your certificate and try again.');
    await expectNoBarriers();

    // With this issuer the camera would trust no network here, but the switch is off again.
    const root = dialog.getByLabel('Root certificate for authentication server');
    await root.check();
    await enter({
      'Enter certificate code': '',
      'Enter root certificate code': await readFile(certificateFile('stranger'), 'utf8'),
    });
    await root.uncheck();
    // Hands the file straight to the input, so no file dialog opens that would have to be
    // answered.
    await dialog.locator('input[type=file]').first().setInputFiles(certificateFile('client'));
    await press('Connect');
    await expect(success).toBeVisible();
  });
}

test('a connection that a refused login has cost the camera is not shown any more', async ({
  settings,
  program,
}) => {
  const { id, dialog, choose, configure, press, enter, expectRefusal } = settings;
  await configure('Network settings');
  await press('Edit');
  await choose('EAP method', 'None');
  await press('Connect');
  await press('OK');
  await configure('Network settings');
  await press('Edit');
  // The guard goes up after the camera has joined without a login. So there is a connection that
  // the refused login can cost it, and the last check can't pass merely because there never was
  // one.
  await program.simulate('devices', 'guardCable', id, true);
  await choose('EAP method', 'MSCHAPv2 (credentials)');
  await enter({ Username: 'room', Password: 'a wrong one' });
  await press('Connect');
  await expectRefusal('Authentication failed');
  await press('Back');
  await expect(dialog).toContainText('currently not connected');
});

test('a room camera reaches its management service through a proxy', async ({ settings }) => {
  const { dialog, configure, choose, press, enter, expectNoBarriers } = settings;
  await configure('Morva Ondrix URL');
  await dialog.getByText('Use a proxy server').click();
  // The first attempt is meant to fail. The URL is entered just this once; the loop below replaces
  // the server address and leaves the URL alone.
  await enter({ URL: 'ondrix.test', 'Server address': '192.0.2.1' });
  await press('Connect');
  await expect(dialog).toContainText('Verify the Morva Ondrix URL and proxy server details and try again.');
  await expectNoBarriers();
  for (const type of ['HTTP', 'SOCKS4', 'SOCKS4A', 'SOCKS5', 'SOCKS5H']) {
    await choose('Proxy type', type);
    await enter({ 'Server address': 'proxy.ostrel.test' });
    await press('Connect');
    await expect(dialog).toContainText('A connection to Morva Ondrix has been established.');
    await press('OK');
    await configure('Morva Ondrix URL');
    // Brings the form back to where the next round begins, with the proxy option clicked and its
    // type ready to be chosen.
    await press('Edit');
    await dialog.getByText('Use a proxy server').click();
  }
});

test('a camera that is unplugged takes its dialog along', async ({ settings, program, mainWindow }) => {
  const { id, dialog, choose, configure, press } = settings;
  await configure('Network settings');
  await press('Edit');
  await choose('EAP method', 'Certificate');
  // The request for the file hangs, so the camera is unplugged in the middle of a call. Neither
  // the page nor the desktop may be left with a dialog about it.
  await program.simulate('devices', 'stallNext', id, 'getCertificateSigningRequestAsync');
  await press('Download file');
  await program.simulate('devices', 'detach', id);
  await expect(dialog).toBeHidden();
  await expect(mainWindow.getByText('An error occurred')).toBeHidden();
  expect(await program.simulate('desktop', 'dialogs')).toEqual([]);
});
