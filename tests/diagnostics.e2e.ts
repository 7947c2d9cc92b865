import { type FrameLocator } from '@playwright/test';
import { join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import {
  DeviceManagementEvents,
  EventsDescriptorDevice as Device,
  NetworkAuthenticationEvents as Network,
} from '../src/shared/events';
import {
  type DeviceAdapter,
  enumCertificateType,
  enumNetworkAuthMode,
  enumNetworkInterface,
  enumProxyType,
  enumWLANProtocol,
  type MorvaDeviceSetting,
} from '../src/shared/models';
import { Bridge } from './support/bridge';
import { expect, type Program, test } from './support/program';
import { readZip } from './support/zip';

interface Dialog {
  id: number;
  path: string;
}

/** Asks for a report as the help page does, and answers the file dialog. */
async function report(program: Program, bridge: Bridge, path: string): Promise<void> {
  const answer = bridge.invoke('create-diagnostics-report');
  const dialogs = () => program.simulate<Dialog[]>('desktop', 'dialogs');
  await expect.poll(dialogs).toHaveLength(1);
  expect(await bridge.invoke('create-diagnostics-report')).toEqual(['']); // one at a time
  const [{ id }] = await dialogs();
  await program.simulate('desktop', 'answerDialog', id, { button: 0, path });
  expect(await answer).toEqual([path]);
}

/** Writes down what a page hears on a channel from now on. */
async function listen(window: FrameLocator, channel: string) {
  const heard = await window.locator('app-root').evaluateHandle((_page, name) => {
    const messages: unknown[][] = [];
    appBridge.ipc.on(name, (_nothing, ...values) => messages.push(values));
    return messages;
  }, channel);
  return () => heard.jsonValue();
}

const SECRET = 'planted-secret';

/** All ways on which a page sends a device something that nobody else may read. */
async function plantSecrets(bridge: Bridge, deviceId: string): Promise<void> {
  const rows = await bridge.invoke<MorvaDeviceSetting[]>(Device.GetDeviceSettings, { deviceId });
  const passwords = rows.filter(({ name }) => name === 'Password');
  const wlan = { SSID: 'Meeting Rooms', wlanProtocol: enumWLANProtocol.WPA2_PERSONAL, fastTransition: false };
  const requests: [channel: string, ...args: unknown[]][] = [
    [Device.SetDeviceSettings, deviceId, passwords.map((row) => ({ ...row, currValue: SECRET }))],
    [DeviceManagementEvents.SetDevicePassword, deviceId, SECRET],
    [DeviceManagementEvents.GetDevicePasswordValidation, deviceId, SECRET],
    [Network.ConnectWLANInterface, { deviceId, networkCertCredentials: { ...wlan, password: SECRET } }],
    [Network.ConnectWLANToNetworkFromScan, { deviceId, network: wlan, password: SECRET }],
    [
      Network.SetUpCertificateAuthentication,
      {
        deviceId,
        certificateInfo: [{ certificateType: enumCertificateType.IEEE8021X_CLIENT, certificate: SECRET }],
        networkCertCredentials: {
          connectionType: enumNetworkInterface.ETHERNET,
          networkAuthMode: enumNetworkAuthMode.MSCHAPv2,
          userName: 'ada',
          password: SECRET,
        },
      },
    ],
    [
      Device.ValidateDeviceOndrixUrl,
      {
        deviceId,
        url: 'https://ondrix.invalid',
        proxySettings: {
          type: enumProxyType.HTTP,
          url: 'proxy.invalid',
          port: 3128,
          username: 'ada',
          password: SECRET,
          proxyrootcertcode: '',
        },
      },
    ],
  ];
  for (const [channel, ...args] of requests) await bridge.failure(channel, ...args);
}

test('the archive opens anywhere and gives no secret away', async ({ startProgram, page }) => {
  const program = await startProgram({
    env: { SIMULATED_DEVICES: 'vidora-50,altus-65,classic-20', SIMULATED_DEVICES_PACE: '0' },
  });
  await page.goto(program.address);
  const mainWindow = page.frameLocator('iframe[name="Main"]');
  const bridge = new Bridge(mainWindow);
  const devices = () => bridge.invoke<DeviceAdapter[]>('RequestConnectedDevices');
  await expect.poll(devices).toHaveLength(3);
  const progress = await listen(mainWindow, 'create-diagnostics-report-update');
  const critical = await listen(page.frameLocator('iframe[name="Tray"]'), 'set-critical-state');

  for (const { deviceId } of await devices()) {
    // Refusals leave other traces in the logs than successes.
    for (const call of ['setSettingsAsync', 'setPasswordProvisioningAsync'])
      await program.simulate('devices', 'failNext', Number(deviceId), call);
    await plantSecrets(bridge, deviceId);
    await plantSecrets(bridge, deviceId);
  }
  const file = join(program.home, 'report.zip');
  await report(program, bridge, file);
  await expect.poll(critical, { timeout: 15_000 }).toEqual([[true], [false]]);
  const steps = await progress();
  expect([steps[0], steps.at(-1)]).toEqual([['collecting'], ['diag-reply-complete']]);

  const entries = await readZip(file);
  const names = [...entries.keys()];
  expect(names).toEqual(expect.arrayContaining(['Devices.txt', 'MorvaPallex/MorvaPallex.main.log']));
  expect(names.filter((name) => name.startsWith('DeviceLogs/'))).toHaveLength(1);
  expect(entries.get('Devices.txt')!.toString()).toContain('Device Count: 3');

  const questions = await program.simulate<{ headers: Record<string, string> }[]>('cloud', 'heard');
  const tokens = questions.flatMap(({ headers }) => [headers['package-token'], headers['client-token']]);
  const secrets = [SECRET, ...new Set(tokens.filter(Boolean))];
  expect(secrets).toHaveLength(3);
  for (const [name, content] of entries) {
    const text = (name.endsWith('.tgz') ? gunzipSync(content) : content).toString();
    expect(
      secrets.filter((secret) => text.includes(secret)),
      name,
    ).toEqual([]);
  }
});
