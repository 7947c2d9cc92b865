import { join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import {
  BrowserWindowEvents,
  DeviceManagementEvents,
  DiagnosticsEvents,
  EventsDescriptor,
  EventsDescriptorDevice as Device,
  NetworkAuthenticationEvents as Network,
  TrayDashboardEvents,
  UpdatesEvents,
} from '../src/shared/events';
import {
  enumCertificateType,
  enumNetworkAuthMode,
  enumNetworkInterface,
  enumProxyType,
  enumWLANProtocol,
  WindowType,
} from '../src/shared/models';
import { Bridge } from './support/bridge';
import { expect, pageOf, type Program, test } from './support/program';
import { readZip } from './support/zip';

interface Dialog {
  id: number;
  path: string;
}

/** Asks for a report as the help page does, and answers the file dialog. */
async function report(program: Program, bridge: Bridge, path: string): Promise<void> {
  const answer = bridge.invoke(DiagnosticsEvents.CreateDiagnosticsReport);
  const dialogs = () => program.simulate<Dialog[]>('desktop', 'dialogs');
  await expect.poll(dialogs).toHaveLength(1);
  expect(await bridge.invoke(DiagnosticsEvents.CreateDiagnosticsReport)).toEqual(['']); // one at a time
  const [{ id }] = await dialogs();
  await program.simulate('desktop', 'answerDialog', id, { button: 0, path });
  expect(await answer).toEqual([path]);
}

const SECRET = 'planted-secret';

/** All ways on which a page sends a device something that nobody else may read. */
async function plantSecrets(bridge: Bridge, deviceId: string): Promise<void> {
  const rows = await bridge.invoke(Device.GetDeviceSettings, { deviceId });
  const passwords = rows.filter(({ name }) => name === 'Password');
  const wlan = { SSID: 'Meeting Rooms', wlanProtocol: enumWLANProtocol.WPA2_PERSONAL, fastTransition: false };
  const plant = bridge.failure.bind(bridge) as Bridge['failure'];
  await plant(
    Device.SetDeviceSettings,
    deviceId,
    passwords.map((row) => ({ ...row, currValue: SECRET })),
  );
  await plant(DeviceManagementEvents.SetDevicePassword, deviceId, SECRET);
  await plant(DeviceManagementEvents.GetDevicePasswordValidation, deviceId, SECRET);
  await plant(Network.ConnectWLANInterface, {
    deviceId,
    networkCertCredentials: { ...wlan, password: SECRET },
  });
  await plant(Network.ConnectWLANToNetworkFromScan, {
    deviceId,
    network: wlan as never,
    password: SECRET,
  });
  await plant(Network.SetUpCertificateAuthentication, {
    deviceId,
    certificateInfo: [{ certificateType: enumCertificateType.IEEE8021X_CLIENT, certificate: SECRET }],
    networkCertCredentials: {
      connectionType: enumNetworkInterface.ETHERNET,
      networkAuthMode: enumNetworkAuthMode.MSCHAPv2,
      userName: 'ada',
      password: SECRET,
    },
  });
  await plant(Device.ValidateDeviceOndrixUrl, {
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
  });
}

/** All ways on which a server, or who names one, makes the program fail over a secret. */
async function plantSecretsInCloud(program: Program, bridge: Bridge): Promise<void> {
  const cloud = (command: string, ...args: unknown[]) => program.simulate('cloud', command, ...args);
  const checkCloud = () => bridge.invoke(UpdatesEvents.CheckCloudForUpdate, false);
  const logged = (text: string) =>
    expect.poll(async () => (await program.logs()).includes(text), { message: text }).toBe(true);
  await cloud('releaseApplication', '99.0.0');
  await cloud('trouble', 'quote', 'configuration');
  await cloud('trouble', 'nonsense', 'files');
  await checkCloud();
  await logged('Unknown: ***');
  await logged('The answer is not JSON'); // the client token

  const [{ appUpdateStatus }] = await bridge.hears(Device.UpdateDataRefresh, () =>
    bridge.send(EventsDescriptor.RequestUpdateRefresh),
  );
  const download = { url: appUpdateStatus.downloadUrl, filePath: 'MorvaPallex.run' };
  expect(await bridge.failure(EventsDescriptor.DownloadFile, download)).toBeDefined();
  const [devices] = await bridge.invoke(TrayDashboardEvents.GetStoredDeviceUpdates);
  const { deviceId, serialNumber, requiredFirmVer } = devices.find((device) => device.isUpdateRequired)!;
  const update = { deviceId, serialNumber, firmVer: requiredFirmVer!.self, options: [] };
  expect(await bridge.invoke(UpdatesEvents.UpdateFirmware, update)).toContain('is damaged');

  await cloud('recover');
  const managedAppSettings = [{ key: 'ManifestUrl', value: `http://ada:${SECRET}@127.0.0.1:9` }];
  await cloud('configure', { managedAppSettings });
  const managedDeviceSettings = [{ key: '4EED89DB-4507-5614-B6D9-45FD233ED41B', value: SECRET }];
  await cloud('prescribe', 'altus-65', { managedDeviceSettings });
  await checkCloud();
  await logged('protected with the managed password');
  await program.simulate('devices', 'attach', 'altus-45');
  await logged('No answer from http://127.0.0.1:9/');
}

test.use({ env: { SIMULATED_DEVICES: 'vidora-50,altus-65,classic-20', SIMULATED_CLOUD: 'bare token' } });

test('the archive opens anywhere and gives no secret away', async ({ program, desktop, bridge }) => {
  const devices = () => bridge.invoke(EventsDescriptor.RequestConnectedDevices);
  await expect.poll(devices).toHaveLength(3);
  await plantSecretsInCloud(program, bridge);
  const progress = await bridge.listen(DiagnosticsEvents.CreateDiagnosticsReportUpdate);
  const dashboard = new Bridge(pageOf(desktop, WindowType.Tray));
  const critical = await dashboard.listen(BrowserWindowEvents.SetCriticalState);

  for (const { deviceId } of await devices()) {
    // Refusals leave other traces in the logs than successes.
    for (const call of ['setSettingsAsync', 'setPasswordProvisioningAsync'])
      await program.simulate('devices', 'failNext', Number(deviceId), call);
    await plantSecrets(bridge, deviceId);
    await plantSecrets(bridge, deviceId);
  }
  const file = join(program.home, 'report.zip');
  await report(program, bridge, file);
  await expect.poll(critical).toEqual([[true], [false]]);
  const steps = await progress();
  expect([steps[0], steps.at(-1)]).toEqual([['collecting'], ['diag-reply-complete']]);

  const entries = await readZip(file);
  const names = [...entries.keys()];
  expect(names).toEqual(expect.arrayContaining(['Devices.txt', 'MorvaPallex/MorvaPallex.main.log']));
  expect(names.filter((name) => name.startsWith('DeviceLogs/'))).toHaveLength(1);
  expect(entries.get('Devices.txt')!.toString()).toContain('Device Count: 4');

  const questions = await program.simulate<{ path: string; headers: Record<string, string> }[]>(
    'cloud',
    'heard',
  );
  const sent = questions.flatMap(({ path, headers }) => [
    headers['package-token'],
    /signature=(.+)/.exec(path)?.[1],
  ]);
  const clientTokens = await program.simulate<string[]>('cloud', 'clientTokens');
  expect(clientTokens).not.toEqual([]);
  const secrets = [SECRET, ...clientTokens, ...new Set(sent.filter((secret) => secret !== undefined))];
  expect(secrets).toHaveLength(3 + clientTokens.length);
  for (const [name, content] of entries) {
    const text = (name.endsWith('.tgz') ? gunzipSync(content) : content).toString();
    expect(
      secrets.filter((secret) => text.includes(secret)),
      name,
    ).toEqual([]);
  }
});
