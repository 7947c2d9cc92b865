/*
 * Drives the simulated SDK from both sides: `commands` does what a person at the desk would do,
 * and `program` is a listening application that notes what it is told. Each test gets a freshly
 * started program, which is ended afterwards. The last group runs over every data file, so a new
 * device is checked without a new test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { onChanged, parts } from '../../controls';
import { models } from '../data';
import { commands } from './controls';
import { type DeviceType, enumAPIReturnCode, enumDeviceFeature, enumSettingCtrlType } from './index';
import { startProgram, type ToldProgram } from './testing';

let program: ToldProgram;
beforeEach(async () => (program = await startProgram()));
afterEach(() => program.end());

it('reports what is plugged in, then the end of the first scan, then what comes and goes', async () => {
  // The program from `beforeEach` has to end first, so that the headset is already plugged in when
  // the next one starts and is found by its first scan.
  await program.end();
  commands.attach('altus-75');
  program = await startProgram();
  const first = program.device('Morva Altus 75');
  commands.detach(first.deviceID);
  commands.attach('altus-75');
  await program.quiet();
  expect(program.told).toEqual([
    'attach Morva Altus 75',
    'first scan done',
    'detach Morva Altus 75',
    'attach Morva Altus 75',
  ]);
  // Plugging the same model in again makes a new device: an id kept from before does not lead to
  // it.
  expect(program.device('Morva Altus 75').deviceID).not.toBe(first.deviceID);
});

it('brings many devices in one go', async () => {
  commands.attachMany(200);
  await program.quiet();
  // A set drops duplicates, so a size of 200 proves that no two devices share an id; the next line
  // does the same for the serial numbers.
  expect(new Set(program.devices.map(({ deviceID }) => deviceID)).size).toBe(200);
  expect(new Set(program.devices.map(({ ESN }) => ESN)).size).toBe(200);
});

it('drains a battery, and shows it to the program and on the panel', async () => {
  // Comes before the headset is attached, so that timers started by attaching run on the fake
  // clock too.
  vi.useFakeTimers();
  const panels: (string | undefined)[] = [];
  // Notes the first panel line at every change; the last one noted must agree with the level the
  // program heard.
  const stop = onChanged(() =>
    panels.push(
      parts()
        .find(({ name }) => name === 'devices')
        ?.panel?.()[0].detail,
    ),
  );
  try {
    const headset = await program.attach('altus-45');
    const levels: number[] = [];
    headset.on('onBatteryStatusUpdate', (level) => levels.push(level));
    // Six minutes bring exactly one update, to 11 percent.
    await vi.advanceTimersByTimeAsync(6 * 60_000);
    expect(levels).toEqual([11]);
    expect(panels.at(-1)).toBe('USB, 11 %');
  } finally {
    stop();
    vi.useRealTimers();
  }
});

describe('a device on a bad day', () => {
  let headset: DeviceType;
  beforeEach(async () => (headset = await program.attach('altus-75')));

  it('fails the next call with the given code, and only that', async () => {
    commands.failNext(headset.deviceID, 'getBatteryStatusAsync', enumAPIReturnCode.Device_ReadFails);
    await expect(headset.getBatteryStatusAsync()).rejects.toEqual({
      code: enumAPIReturnCode.Device_ReadFails,
      message: 'getBatteryStatusAsync got Morva_SDK error 9',
    });
    // The failure is used up by one call, so the same question now gets its real answer.
    await expect(headset.getBatteryStatusAsync()).resolves.toMatchObject({ levelInPercent: 82 });
  });

  it('ends calls without an answer when it is unplugged, and refuses new ones', async () => {
    commands.stallNext(headset.deviceID, 'getSettingsAsync');
    // Has to be asked before the device is detached: this covers a call already under way, the
    // last line one made afterwards.
    const stalled = headset.getSettingsAsync();
    commands.detach(headset.deviceID);
    const gone = { code: enumAPIReturnCode.Device_NotConnected };
    await expect(stalled).rejects.toMatchObject(gone);
    await expect(headset.getSettingsAsync()).rejects.toMatchObject(gone);
  });

  it('stays away when it is unplugged before it has begun to restart', async () => {
    // The call resolves before the device goes away, which leaves a moment to unplug it. The
    // restart must not bring it back then.
    await headset.rebootDeviceAsync();
    commands.detach(headset.deviceID);
    await program.quiet();
    expect(program.devices).toEqual([]);
  });
});

describe.each(Object.keys(models))('the data file %s', (name) => {
  it('describes a device that answers or refuses every question', async () => {
    const device = await program.attach(name);
    // Takes the questions from the prototype by their names, so a new `is` or `get` method is
    // tested at once. Each is called with 0, which serves those that need an argument.
    const questions = Object.getOwnPropertyNames(Object.getPrototypeOf(device)).filter((call) =>
      /^(is|get)/.test(call),
    );
    const answers = await Promise.allSettled(
      questions.map((call) =>
        (device as unknown as Record<string, (argument: number) => Promise<unknown>>)[call](0),
      ),
    );
    for (const answer of answers) {
      // A refusal is fine as long as it has the form of an SDK error, a numeric code and a text; a
      // stray TypeError would fail here.
      if (answer.status === 'rejected')
        expect(answer.reason).toEqual({ code: expect.any(Number), message: expect.any(String) });
    }
    expect(models[name].features.filter((feature) => !(feature in enumDeviceFeature))).toEqual([]);
  });

  it('has settings that can be shown', async () => {
    const { settingInfo } = await (await program.attach(name)).getSettingsAsync();
    const guids = settingInfo.map(({ guid }) => guid);
    expect(new Set(guids).size).toBe(guids.length);
    for (const { cntrlType, listKeyValue, currValue } of settingInfo) {
      // A numeric enum also maps values back to names, so an unknown control type gives undefined.
      expect(enumSettingCtrlType[cntrlType]).toBeDefined();
      // A setting names those that depend on it by GUID, and each must be in the same list.
      for (const { GUID } of listKeyValue.flatMap(({ dependents }) => dependents))
        expect(guids).toContain(GUID);
      // Settings without a list of choices have no keys for the current value to match.
      if (listKeyValue.length) expect(listKeyValue.map(({ key }) => key)).toContain(currValue);
    }
  });
});
