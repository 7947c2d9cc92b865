/*
 * Checks the wiring of the container with the service classes that it binds, by building every
 * service and looking at what comes out. Each test makes a container of its own, so no instance
 * passes from one to the next, but all of them share one temporary folder as `userData`. One test
 * covers sharing and the order of building, one covers damaged settings, and one covers the choice
 * between real services and doubles.
 */
import { hybridSettingKeys, npsDevicesKeys } from '@shared/models';
import { app } from 'electron';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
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
  // Set before the logger starts and before a container is made, so that whoever asks for
  // `userData` from here on gets the temporary folder.
  app.setPath('userData', userData);
  initLogger();
  processLog.transports.console.level = false;
});
afterAll(() => rmSync(userData, { recursive: true, force: true }));

it('builds every service once, whatever it is asked for first', () => {
  // The empty text is passed on purpose: without an argument the switches would come from the
  // environment and could bring in the doubles.
  const container = createContainer('');
  // The identifiers bound with `each`. Whoever binds another service that way has to add it here.
  const transient = [ID.IRendererSubscriptionManager] as symbol[];
  // Reversed, so that the order of building is not that of the list; the container has to fetch
  // what a service needs by itself. `Object.values` returns a new array, so the identifiers stay
  // as they are.
  for (const id of Object.values(ID).reverse()) {
    const service = container.get<unknown>(id);
    // The second request must give the same instance, except for a transient service. Comparing
    // first and expecting a boolean keeps whole services out of a failure's message, which names
    // the identifier instead.
    expect(container.get<unknown>(id) === service, String(id)).toBe(!transient.includes(id));
  }
  expect(container.get(ID.IDiagnosticsConfigProvider)).toBe(container.get(ID.IAppConfiguration));
});

// The rows go from wrong kinds of value to the right outer shape with wrong entries inside. Not
// every row is an array, so Vitest passes the array row as one value instead of spreading it over
// the parameters.
it.each([5, 'x', null, { a: 1 }, [null, 5, 'x', {}], { connectedDevices: [null], timeSynchedDevices: [5] }])(
  'builds every service over a settings file that holds %j instead of each list',
  (damaged) => {
    const lists = [
      ...['callsUnderWay', 'camerasToPutBack', 'roomBoundaryTemplates'],
      ...[npsDevicesKeys.KEY_NPS_DEVICES_LIST, hybridSettingKeys.KEY_DEVICE_LIST_SYNC_TIME],
    ];
    // Each key gets the same damaged value, so one row tries all the lists at once.
    const content = Object.fromEntries(lists.map((key) => [key, damaged]));
    // Written before the container exists, so that no service can be built over the file of the
    // row before.
    writeFileSync(join(userData, 'morvapallexconfig.json'), JSON.stringify(content));
    const container = createContainer('');
    for (const id of Object.values(ID)) container.get<unknown>(id);
    // Building without an exception is not enough: the lists must read as empty. For example, `{
    // connectedDevices: [null] }` has to come back as `{ connectedDevices: [] }`, with the bad
    // entry dropped.
    expect(container.get(ID.IRoomBoundaryStorage).getRoomBoundaryTemplates()).toEqual([]);
    expect(container.get(ID.INps).getStoredNpsDevicesList()).toEqual({ connectedDevices: [] });
    expect(container.get(ID.IHybridSettings).getStoredTimeSyncList()).toEqual({ timeSynchedDevices: [] });
  },
);

// The switches are found anywhere in the text, alone or together, and upper and lower case matter:
// `-MOCK:DEVICES` leaves both real services in place.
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
