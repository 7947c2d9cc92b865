/*
 * Takes a camera through its wired and wireless networks: cable, passwords, logins and
 * certificates. Each test gets a fresh program and camera, and `changes` records which interface
 * reported a change, in order. The desk's `commands` play the surroundings, such as a pulled or
 * guarded cable, while the camera's own calls play the program that configures it.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { commands } from '../controls';
import {
  type DeviceType,
  enumCertificateType,
  enumNetworkAuthMode,
  enumNetworkInterface,
  enumWLANConnectionStatus,
  enumWLANProtocol,
} from '../index';
import { startProgram, type ToldProgram } from '../testing';

const { ETHERNET, WLAN } = enumNetworkInterface;
const { WPA2_PERSONAL, WPA2_ENTERPRISE, UNSUPPORTED } = enumWLANProtocol;

let program: ToldProgram;
let camera: DeviceType;
let changes: enumNetworkInterface[];
beforeEach(async () => {
  program = await startProgram();
  camera = await program.attach('vidora-50');
  changes = [];
  camera.on('onNetworkStatusChangedEvent', (which) => changes.push(which));
});
afterEach(() => program.end());

it('follows its network cable', async () => {
  expect(await camera.getEthernetIPv4StatusAsync()).toMatchObject({
    connectionStatus: true,
    IP: { octet1: 192 },
  });
  // The interface stays but loses connection and address, and without either the management
  // service can't be reached.
  commands.setCable(camera.deviceID, false);
  expect(await camera.getEthernetIPv4StatusAsync()).toMatchObject({
    connectionStatus: false,
    IP: { octet1: 0 },
  });
  await expect(
    camera.configureOndrixManagementAsync('https://ondrix.example', null, 0),
  ).rejects.toMatchObject({
    code: 7,
  });
  commands.setCable(camera.deviceID, true);
  await camera.configureOndrixManagementAsync('https://ondrix.example', null, 0);
  expect(await camera.isRemoteManagementEnabledAsync()).toBe(true);
  // One change for pulling the cable and one for plugging it in; configuring the management
  // service adds none.
  expect(changes).toEqual([ETHERNET, ETHERNET]);
});

it('joins a wireless network in place of the cable, and leaves it', async () => {
  await camera.connectWLANInterfaceAsync('Ostrel Guest', UNSUPPORTED, false, '', 30_000);
  expect(await camera.getWLANIPv4StatusAsync()).toMatchObject({
    interfaceEnabled: true,
    connectionStatus: true,
  });
  expect(await camera.getEthernetIPv4StatusAsync()).toMatchObject({ interfaceEnabled: false });
  expect(await camera.getConnectedWLANConfigurationAsync()).toMatchObject({ SSID: 'Ostrel Guest' });
  // Joining takes the wired interface down before the wireless one reports, so the order counts.
  expect(changes).toEqual([ETHERNET, WLAN]);
  await camera.connectWLANInterfaceAsync('', UNSUPPORTED, false, '');
  expect(await camera.getWLANIPv4StatusAsync()).toMatchObject({ interfaceEnabled: false });
});

// Each row isolates one cause. The right key with the wrong protocol is a wrong configuration, not
// a wrong key, and an unknown network is reported as such whatever the key. A bad password has a
// status of its own on enterprise networks, unlike a bad key on personal ones.
it.each([
  ['Meeting Rooms', WPA2_PERSONAL, 'welcome-in', 'CONNECTED'],
  ['Meeting Rooms', WPA2_PERSONAL, 'wrong', 'INVALID_PSK'],
  ['Meeting Rooms', WPA2_ENTERPRISE, 'welcome-in', 'WRONG_CONFIG'],
  ['Nowhere', WPA2_PERSONAL, '', 'NETWORK_NOT_FOUND'],
  ['Board Room', WPA2_PERSONAL, 'welcome-in', 'CONNECTED'],
  ['Ostrel Office', WPA2_ENTERPRISE, 'welcome-in', 'CONNECTED'],
  ['Ostrel Office', WPA2_ENTERPRISE, 'wrong', 'AUTHENTICATION_FAILED'],
] as const)(
  'answers an attempt to join %s with protocol %i and "%s" with %s',
  async (SSID, protocol, key, status) => {
    let told: enumWLANConnectionStatus | undefined;
    camera.on('onWLANConnectionStatusEvent', (outcome) => (told = outcome));
    await camera.setNetworkAuthenticationModeAsync(WLAN, enumNetworkAuthMode.MSCHAPv2);
    // Enterprise networks check this login and personal ones the key, so the same word goes into
    // both and one test body serves all rows.
    await camera.setNetworkAuthenticationIdentityAsync(WLAN, 'room', key);
    const joining = camera.connectWLANInterfaceAsync(SSID, protocol, false, key, 30_000);
    if (status === 'CONNECTED') await joining;
    else await expect(joining).rejects.toMatchObject({ code: 7 });
    // Every failure rejects with the same code, so only the event tells the causes apart.
    expect(told).toBe(enumWLANConnectionStatus[status]);
  },
);

it('gets no address from a guarded network before it has the login', async () => {
  commands.guardCable(camera.deviceID, true);
  // The cable counts as connected although the network gives no address; a check of
  // `connectionStatus` alone would miss the difference.
  expect(await camera.getEthernetIPv4StatusAsync()).toMatchObject({
    connectionStatus: true,
    IP: { octet1: 0 },
  });

  await camera.setNetworkAuthenticationModeAsync(ETHERNET, enumNetworkAuthMode.MSCHAPv2);
  await camera.setNetworkAuthenticationIdentityAsync(ETHERNET, 'room', 'welcome-in');
  // Enabling the interface again makes the camera try with the login just set, and the wait below
  // lets that attempt end.
  await camera.enableEthernetAsync(true);
  await program.quiet();

  expect(await camera.getEthernetIPv4StatusAsync()).toMatchObject({ IP: { octet1: 192 } });
  expect(changes).toEqual([ETHERNET, ETHERNET]);
});

// The client certificate must be one that the network accepts, and a root, if installed, must fit
// the network. So the good client fails when it trusts 'stranger', and the authority's own
// certificate doesn't serve as a client.
it.each([
  ['client', undefined, true],
  ['client', 'network-ca', true],
  ['client', 'stranger', false],
  ['stranger', undefined, false],
  ['network-ca', undefined, false],
])('with the certificate "%s", trusting "%s", is let into the networks: %s', async (client, root, isIn) => {
  // Certificates are handed over with Windows line ends, so the camera has to cope with them too.
  const read = (name: string) =>
    readFileSync(join(__dirname, '../../certificates', `${name}.pem`), 'utf8').replaceAll('\n', '\r\n');
  const { IEEE8021X_CLIENT, IEEE8021X_SERVER_CA } = enumCertificateType;
  commands.guardCable(camera.deviceID, true);
  await camera.installCertificateAsync(IEEE8021X_CLIENT, read(client));
  await camera.installCertificateAsync(IEEE8021X_SERVER_CA, root ? read(root) : '');
  // Certificates are installed once for the camera, but the mode is set for each interface.
  for (const which of [ETHERNET, WLAN])
    await camera.setNetworkAuthenticationModeAsync(which, enumNetworkAuthMode.CERT);

  await camera.enableEthernetAsync(true);
  await program.quiet();
  // Read before joining the wireless network, since that switches the wired interface off.
  const { IP } = await camera.getEthernetIPv4StatusAsync();
  const joining = camera.connectWLANInterfaceAsync('Ostrel Office', WPA2_ENTERPRISE, false, '', 30_000);

  expect([
    IP.octet1 !== 0,
    await joining.then(
      () => true,
      () => false,
    ),
  ]).toEqual([isIn, isIn]);
});
