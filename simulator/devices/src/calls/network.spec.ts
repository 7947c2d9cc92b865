import { afterEach, beforeEach, expect, it } from 'vitest';
import { commands } from '../controls';
import {
  type DeviceType,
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
  expect(changes).toEqual([ETHERNET, WLAN]);
  await camera.connectWLANInterfaceAsync('', UNSUPPORTED, false, '');
  expect(await camera.getWLANIPv4StatusAsync()).toMatchObject({ interfaceEnabled: false });
});

it.each([
  ['Meeting Rooms', WPA2_PERSONAL, 'welcome-in', 'CONNECTED'],
  ['Meeting Rooms', WPA2_PERSONAL, 'wrong', 'INVALID_PSK'],
  ['Meeting Rooms', WPA2_ENTERPRISE, 'welcome-in', 'WRONG_CONFIG'],
  ['Nowhere', WPA2_PERSONAL, '', 'NETWORK_NOT_FOUND'],
  ['Ostrel Office', WPA2_ENTERPRISE, 'welcome-in', 'CONNECTED'],
  ['Ostrel Office', WPA2_ENTERPRISE, 'wrong', 'AUTHENTICATION_FAILED'],
] as const)(
  'answers an attempt to join %s with protocol %i and "%s" with %s',
  async (SSID, protocol, key, status) => {
    let told: enumWLANConnectionStatus | undefined;
    camera.on('onWLANConnectionStatusEvent', (outcome) => (told = outcome));
    await camera.setNetworkAuthenticationModeAsync(WLAN, enumNetworkAuthMode.MSCHAPv2);
    await camera.setNetworkAuthenticationIdentityAsync(WLAN, 'room', key);
    const joining = camera.connectWLANInterfaceAsync(SSID, protocol, false, key, 30_000);
    if (status === 'CONNECTED') await joining;
    else await expect(joining).rejects.toMatchObject({ code: 7 });
    expect(told).toBe(enumWLANConnectionStatus[status]);
  },
);
