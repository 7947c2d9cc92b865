/*
 * Runs setUpNetwork against simulated device services and a real CameraGuardService, to check the
 * order of the camera calls and that the interface ends up switched on. Each test gets a new
 * camera, clock and storage folder. Tests of the order call watch before setUp, since it records
 * only what comes after it. Tests of an interruption switch the interface on, hold up or fail a
 * command, and then poll the interface state while the guard puts it back.
 */
import type { DeviceType } from '@ostrel/morva-sdk';
import {
  type CertificateInfo,
  enumAPIReturnCode,
  enumCertificateType,
  enumNetworkAuthMode,
  enumNetworkInterface,
} from '@shared/models';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { NEVER, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TestClock } from '../../../../tests/support/clock';
import { type DeviceServices, startDeviceServices, until } from '../../../../tests/support/device-services';
import { wait } from '../../helpers/time';
import { type DevicesService } from '../devices/devices.service';
import { StorageService } from '../settings/storage.service';
import { CameraGuardService } from './camera-guard.service';
import { setUpNetwork } from './network-set-up';

const { IEEE8021X_CLIENT, IEEE8021X_SERVER_CA } = enumCertificateType;
const { CERT, NONE } = enumNetworkAuthMode;
const { ETHERNET, WLAN } = enumNetworkInterface;
const text = '-----BEGIN CERTIFICATE-----';

let folder: string;
let desk: DeviceServices;
/**
 * Tests assign this again after a camera is pulled out and attached anew, so that isOn asks about
 * the camera that is there now.
 */
let id: string;
let clock: TestClock;
let guard: CameraGuardService;
// The guard comes last because startGuard reads the desk, the folder and the clock.
beforeEach(async () => {
  desk = await startDeviceServices();
  id = await desk.attach('vidora-50');
  clock = new TestClock();
  folder = mkdtempSync(join(tmpdir(), 'networks-'));
  guard = startGuard();
});
afterEach(async () => {
  await desk.end();
  rmSync(folder, { recursive: true });
});

/** Each run of the program has its own. */
const startGuard = (devices = desk.devices) =>
  new CameraGuardService(
    devices,
    { warn: () => undefined },
    { pageLost$: new Subject<{ id: number }>() },
    desk.activity,
    new StorageService({ error: () => undefined }, folder),
    clock,
  );

/**
 * Without further arguments this is a certificate login over Ethernet. The user name and password
 * are handed over in NONE mode too.
 */
const setUp = (certificates: CertificateInfo[], networkAuthMode = CERT, connectionType = ETHERNET) =>
  setUpNetwork(desk.devices, guard, id, certificates, {
    connectionType,
    networkAuthMode,
    userName: 'room',
    password: 'welcome-in',
  });

/**
 * Gives undefined when there is no status to read, so polling for false really waits for an
 * interface that is reported as off.
 */
const isOn = async () => (await desk.devices.getEthernetIPv4StatusAsync(id))?.interfaceEnabled;

/** What the camera is told, in order. */
function watch(): unknown[][] {
  const camera: DeviceType = desk.zorDevices.getDeviceType(id)!;
  const steps = [
    'enableEthernetAsync',
    'enableWLANAsync',
    'installCertificateAsync',
    'setNetworkAuthenticationModeAsync',
    'setNetworkAuthenticationIdentityAsync',
  ] as const;
  const calls: unknown[][] = [];
  for (const step of steps) {
    // The original is bound before the spy takes its place; calling camera[step] inside the
    // replacement would call the spy again without end.
    const call = camera[step].bind(camera) as (...args: unknown[]) => Promise<void>;
    vi.spyOn(camera, step).mockImplementation((...args: unknown[]) => {
      // Recorded before the call goes through, so a step that fails is in the list as well.
      calls.push([step, ...args]);
      return call(...args);
    });
  }
  return calls;
}

// Only a client certificate is handed in, yet both kinds are installed, the server's first.
// Everything has to lie between the two enableEthernetAsync calls.
it('gives a camera its certificates and its login while the interface is off', async () => {
  const calls = watch();
  await setUp([{ certificateType: IEEE8021X_CLIENT, certificate: text }]);
  expect(calls).toEqual([
    ['enableEthernetAsync', false],
    ['installCertificateAsync', IEEE8021X_SERVER_CA, ''],
    ['installCertificateAsync', IEEE8021X_CLIENT, text],
    ['setNetworkAuthenticationModeAsync', ETHERNET, CERT],
    ['setNetworkAuthenticationIdentityAsync', ETHERNET, 'room', 'welcome-in'],
    ['enableEthernetAsync', true],
  ]);
});

// A certificate is passed along with NONE, so the missing installCertificateAsync shows that the
// mode decides, not the list. Mode and identity are still sent.
it('installs nothing that the chosen way in has no use for', async () => {
  const calls = watch();
  await setUp([{ certificateType: IEEE8021X_SERVER_CA, certificate: text }], NONE, WLAN);
  expect(calls.map(([step]) => step)).toEqual([
    'enableWLANAsync',
    'setNetworkAuthenticationModeAsync',
    'setNetworkAuthenticationIdentityAsync',
    'enableWLANAsync',
  ]);
});

// The failures hit two different steps before the identity is sent. In both cases the caller gets
// the camera's code, and switching on is the last call.
it.each(['installCertificateAsync', 'setNetworkAuthenticationModeAsync'])(
  'leaves the interface on when %s fails',
  async (call) => {
    const calls = watch();
    const { System_Error } = enumAPIReturnCode;
    desk.commands.failNext(Number(id), call, System_Error);
    const certificates = [{ certificateType: IEEE8021X_SERVER_CA, certificate: text }];
    await expect(setUp(certificates)).rejects.toMatchObject({ code: System_Error });
    expect(calls.at(-1)).toEqual(['enableEthernetAsync', true]);
    expect(calls.map(([step]) => step)).not.toContain('setNetworkAuthenticationIdentityAsync');
    expect(JSON.stringify(desk.log)).not.toContain('welcome-in');
  },
);

// The feature check comes before the guard starts, so not even the switching off and on may show
// up in the calls.
it("isn't tried on firmware that would lose its network by it", async () => {
  const calls = watch();
  vi.spyOn(desk.zorDevices.getDeviceType(id)!, 'isFeatureSupportedAsync').mockResolvedValue(false);
  await setUp([]);
  expect(calls).toEqual([]);
});

// Each row cuts the set-up off in another way while the interface is off. A clock step of 60,000
// ms is well past the 40,000 ms that setUpNetwork allows.
it.each<[string, () => unknown]>([
  ['the camera never answers', () => clock.pass(60_000)],
  ['the program ends', () => guard.putBack()],
  [
    'the camera is pulled out for a day',
    async () => {
      desk.commands.detach(Number(id));
      // The registry has to drop the camera before time passes, so that the limit runs out while
      // there is nothing to switch on.
      await until(() => !desk.devices.getDevice(id));
      await clock.pass(24 * 3_600_000);
      id = await desk.attach('vidora-50');
    },
  ],
  ['another interface is tried meanwhile', () => setUp([], NONE, WLAN).then(() => clock.pass(60_000))],
])('switches the interface on again when %s', async (_what, cutOff) => {
  // Starting from an interface that is on makes the later false a result of setUp and not of the
  // initial state.
  await desk.devices.enableEthernetAsync(id, true);
  desk.commands.stallNext(Number(id), 'setNetworkAuthenticationModeAsync');
  // Not awaited, because the stalled command keeps it pending; the catch keeps a later rejection
  // from counting as unhandled.
  setUp([]).catch(() => undefined);
  // The cut-off may come only once the interface is off, or there would be nothing to put back.
  await expect.poll(isOn).toBe(false);
  await cutOff();
  await expect.poll(isOn, { timeout: 5000 }).toBe(true);
});

it('does so too when the camera refused everything just before it was known to be gone', async () => {
  await desk.devices.enableEthernetAsync(id, true);
  const camera = desk.zorDevices.getDeviceType(id)!;
  const disable = camera.enableEthernetAsync.bind(camera);
  // Switching off works and switching on is refused, so the guard's attempt to put the interface
  // back fails while the camera still counts as attached.
  vi.spyOn(camera, 'enableEthernetAsync').mockImplementation((on) => (on ? Promise.reject() : disable(on)));
  desk.commands.failNext(Number(id), 'setNetworkAuthenticationModeAsync');
  const end = setUp([]);
  end.catch(() => undefined);
  // Leaves time for that refusal to happen before the camera is detached.
  await wait(100);
  desk.commands.detach(Number(id));
  await expect(end).rejects.toBeDefined();
  id = await desk.attach('vidora-50');
  await expect.poll(isOn).toBe(true);
});

it('does so too when the program was ended before the camera came back', async () => {
  // Laid over the real service by Object.create, this replaces the attach event alone; everything
  // else is inherited. The first guard therefore can't notice the camera's return, and only the
  // second can switch the interface on.
  const hearsOfNoReturn = { deviceAttachEvent: { value: NEVER } };
  guard = startGuard(Object.create(desk.devices, hearsOfNoReturn) as DevicesService);
  await desk.devices.enableEthernetAsync(id, true);
  desk.commands.stallNext(Number(id), 'setNetworkAuthenticationModeAsync');
  setUp([]).catch(() => undefined);
  await expect.poll(isOn).toBe(false);
  desk.commands.detach(Number(id));
  await until(() => !desk.devices.getDevice(id));
  // The camera is already gone, so this can't reach it, and the work is left for the next run.
  await guard.putBack();

  startGuard();
  // The guard just started has its own StorageService over the same folder, which carries the task
  // from one run to the next.
  id = await desk.attach('vidora-50');
  await expect.poll(isOn).toBe(true);
});
