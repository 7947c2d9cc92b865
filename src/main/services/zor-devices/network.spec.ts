import type { DeviceType } from '@ostrel/morva-sdk';
import { enumAPIReturnCode, enumCertificateType, enumWLANProtocol } from '@shared/models';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

import { type DeviceServices, startDeviceServices, until } from '../../../../tests/support/device-services';

const { PROXY_SERVER_CA } = enumCertificateType;
const { System_Error, NetworkRequest_Fail } = enumAPIReturnCode;
const text = '-----BEGIN CERTIFICATE-----';

let services: DeviceServices;
let id: string;
let camera: DeviceType;
beforeEach(async () => {
  services = await startDeviceServices();
  id = await services.attach('vidora-50');
  camera = services.zorDevices.getDeviceType(id)!;
});
afterEach(() => services.end());

const fail = (call: string, code = System_Error) => services.commands.failNext(Number(id), call, code);

it('joins a wireless network that was typed in or found, and leaves it', async () => {
  const { zorDevices } = services;
  const credentials = {
    SSID: 'Meeting Rooms',
    wlanProtocol: enumWLANProtocol.WPA2_PERSONAL,
    fastTransition: false,
  };
  await expect(
    zorDevices.connectWLANInterfaceAsync(id, { ...credentials, password: 'guessed' }),
  ).rejects.toMatchObject({ code: NetworkRequest_Fail });
  expect(JSON.stringify(services.log)).not.toContain('guessed');
  await zorDevices.connectWLANInterfaceAsync(id, { ...credentials, password: 'welcome-in' });
  await expect(zorDevices.getConnectedWlanConfig(id)).resolves.toMatchObject({
    SSID: 'Meeting Rooms',
    isNetworkSecure: true,
  });

  await zorDevices.resetWLANInterfaceAsync(id);
  await expect(zorDevices.getConnectedWlanConfig(id)).resolves.toBeNull();

  await zorDevices.startWLANScanAsync(id);
  await until(() => services.pushed('on-wlan-scan-result-event').length);
  const [[networks, from]] = services.pushed('on-wlan-scan-result-event') as [[{ SSID: string }[], string]];
  expect(from).toBe(id);
  const guests = networks.find(({ SSID }) => SSID === 'Ostrel Guest')!;
  await zorDevices.connectWLANToNetworkFromScanAsync(id, guests as never, '');
  await expect(zorDevices.getConnectedWlanConfig(id)).resolves.toMatchObject({ isNetworkSecure: false });
});

describe('the management service', () => {
  const check = (url: string, certificate?: string) =>
    services.zorDevices.validateDeviceOndrixUrl(
      id,
      url,
      null,
      certificate === undefined ? null : { certificateType: PROXY_SERVER_CA, certificate },
    );

  it('is tried by the device', async () => {
    await expect(check('https://ondrix.example', text)).resolves.toEqual({
      connectionStatus: true,
      ethernetEnabled: 1,
      ondrixManagementEnabled: 1,
      ondrixUrl: 'https://ondrix.example',
      message: '',
      installCertificateMessage: '',
    });
    await expect(services.zorDevices.isRemoteManagementEnabledAsync(id)).resolves.toBe(true);
  });

  it("passes even when the proxy's certificate can't be installed", async () => {
    await expect(check('https://ondrix.example', 'no certificate')).resolves.toMatchObject({
      connectionStatus: true,
      installCertificateMessage: { code: enumAPIReturnCode.Return_ParameterFail },
    });
  });

  it("gives the device's reason for a failure, if it has one", async () => {
    await expect(check('https://ondrix.invalid')).resolves.toMatchObject({
      connectionStatus: false,
      message: "https://ondrix.invalid can't be reached",
    });
    fail('configureOndrixManagementAsync', System_Error);
    await expect(check('https://ondrix.example')).resolves.toMatchObject({ message: 'error validating url' });
  });

  it('is switched over also while there is no network', async () => {
    const { zorDevices } = services;
    fail('enableRemoteManagementAsync', NetworkRequest_Fail);
    await zorDevices.toggleRemoteManagementAsync(id, true);
    expect(JSON.stringify(services.errors())).not.toContain('enableRemoteManagementAsync');
    fail('enableRemoteManagementAsync', System_Error);
    await expect(zorDevices.toggleRemoteManagementAsync(id, true)).rejects.toMatchObject({
      code: System_Error,
    });

    const write = vi.spyOn(camera, 'setOndrixUrlAsync');
    fail('enableRemoteManagementAsync');
    await expect(zorDevices.applyOndrixManagement(id, 'https://ondrix.example')).rejects.toBeDefined();
    expect(write).not.toHaveBeenCalled();
  });
});
