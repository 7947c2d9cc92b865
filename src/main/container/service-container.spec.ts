import { app } from 'electron';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { initLogger, processLog } from '../services/logging/log-writers';
import { MorvaSDKDeviceProvider } from '../services/device_providers/morva-sdk-device-provider';
import { SDKFakeDeviceProvider } from '../services/device_providers/sdk-fake-device-provider';
import { PallexFirmwareUpdaterServiceMock } from '../services/updates/pallex-firmware-updater-mock.service';
import { PallexFirmwareUpdaterService } from '../services/updates/pallex-firmware-updater.service';
import { SERVICE_IDENTIFIER as ID } from './identifiers';
import { createContainer } from './service-container';

let userData: string;

beforeAll(() => {
  userData = mkdtempSync(join(tmpdir(), 'container-'));
  app.setPath('userData', userData);
  initLogger();
  processLog.transports.console.level = false;
});
afterAll(() => rmSync(userData, { recursive: true, force: true }));

it('builds every service once, whatever it is asked for first', () => {
  const container = createContainer('');
  const transient = [ID.IRendererSubscriptionManager] as symbol[];
  for (const id of Object.values(ID).reverse()) {
    const service = container.get<unknown>(id);
    expect(container.get<unknown>(id) === service, String(id)).toBe(!transient.includes(id));
  }
  expect(container.get(ID.IDiagnosticsConfigProvider)).toBe(container.get(ID.IAppConfiguration));
});

it.each([
  ['', MorvaSDKDeviceProvider, PallexFirmwareUpdaterService],
  ['-mock:Devices', SDKFakeDeviceProvider, PallexFirmwareUpdaterService],
  ['-mock:PFWU 12', MorvaSDKDeviceProvider, PallexFirmwareUpdaterServiceMock],
  ['a-mock:PFWU,-mock:Devices', SDKFakeDeviceProvider, PallexFirmwareUpdaterServiceMock],
  ['-MOCK:DEVICES', MorvaSDKDeviceProvider, PallexFirmwareUpdaterService],
])('the development switches %j choose the doubles', (switches, provider, updater) => {
  const container = createContainer(switches);
  expect(container.get(ID.IDeviceProvider)).toBeInstanceOf(provider);
  expect(container.get(ID.IPallexFirmwareUpdaterService)).toBeInstanceOf(updater);
});
