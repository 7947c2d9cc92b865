/*
 * Plays the service process to UpdateFlowService through a fake bridge, then checks the dialogs
 * that come up and the messages that go out. open installs the handlers, creates the service and
 * returns helpers: press clicks a button of the current dialog, reach pushes a new update state,
 * and focused reads back the device last reported as being asked about. Many effects of an event
 * or an answer come asynchronously, so settle has to run before they can be checked. Each test
 * calls open afresh, as the service keeps its flow between calls.
 */
import { TestBed } from '@angular/core/testing';
import {
  AppGeneralEvents,
  EventsDescriptor,
  EventsDescriptorDevice,
  RendererEvents,
  ScheduledFirmwareEvents,
  UpdatesEvents,
} from '@shared/events';
import {
  type DeviceFirmware,
  DeviceFirmwareUpdateState as State,
  type FirmwareUpdateStateContext,
  type MorvaAppSetting,
  type MorvaAppUpdateStatus,
  ReturnCodeType,
  ShowFirmwareUpdateStep as Step,
  appSettingKeys,
  enumFirmwareOptionGUIDS,
} from '@shared/models';
import { installBridge } from '../../testing/fake-bridge';
import { type DeviceUpdateRow } from './device-update-row';
import { UpdateFlowService } from './update-flow.service';
import { UpdatesService } from './updates.service';

const version = (self: string) => ({ self, child: '', components: [] });

/**
 * isUpdateRequired has to be true here: the service closes a confirm or postpone question by
 * itself for a device that needs no update.
 */
const device = {
  deviceId: '1',
  serialNumber: 'A1',
  deviceName: 'Altus',
  currentFirmVer: version('1.0.0'),
  requiredFirmVer: version('2.0.0'),
  latestFirmVer: version('2.0.0'),
  isUpdateRequired: true,
  updateOptions: [],
} as unknown as DeviceFirmware;
const row = device as DeviceUpdateRow;

/** The service process with one device; `answer` is what it says to an update. */
async function open({
  answer = '' as string | Promise<string>,
  attached = [device],
  isEarbud = false,
  hasUpdater = true,
  info = undefined as unknown,
  settings = [] as MorvaAppSetting[],
} = {}) {
  const bridge = installBridge({
    [EventsDescriptor.RequestConnectedDevices]: () => attached,
    [EventsDescriptor.IsFwuToolInstalled]: () => hasUpdater,
    [EventsDescriptor.IsFeatureSupported]: () => isEarbud,
    [EventsDescriptorDevice.GetDeviceAssetImagePath]: () => 'picture.png',
    [ScheduledFirmwareEvents.Load]: () => [],
    [ScheduledFirmwareEvents.LoadState]: () => ({ type: State.None }),
    // Hands out the caller's own array, so a test can add a setting later and have it found on the
    // next request.
    [RendererEvents.GetAppSettingsFromStore]: () => [settings],
    [UpdatesEvents.UpdateFirmware]: () => answer,
    [UpdatesEvents.UpdateFirmwareFromFile]: () => answer,
    [UpdatesEvents.UnpackInfoFromFirmwareFile]: () => info,
  });
  // Comes after the bridge is installed, because the constructor subscribes to events at once.
  const flow = TestBed.inject(UpdateFlowService);
  const settle = async () => {
    // One turn is not enough: an effect may send a request whose answer leads to the next one, as
    // when the pictures follow the question about the feature.
    for (let turn = 0; turn < 5; turn++) {
      TestBed.tick();
      await new Promise((done) => setTimeout(done));
    }
  };
  await settle();
  return {
    bridge,
    flow,
    settle,
    async press(text: string) {
      // The action is read before the first press and used twice, with no settling in between.
      // dialog is recalculated at once, so after a start it no longer offers 'start' and the
      // second press does nothing; tests that expect a single request rely on this.
      const { does } = flow.dialog()!.buttons.find((button) => button.text === text)!;
      flow.press(does);
      flow.press(does); // by a double click
      await settle();
    },
    // more is spread last, so it can replace a default, even with undefined. The default
    // isForcedUpdate of false makes the service take the version from deviceFirmware.
    async reach(type: State, more: Partial<FirmwareUpdateStateContext> = {}) {
      bridge.push(ScheduledFirmwareEvents.UpdatedState, {
        type,
        deviceId: '1',
        deviceFirmware: device,
        isForcedUpdate: false,
        ...more,
      });
      await settle();
      return flow.dialog()?.title;
    },
    // The last message counts: null means that no device is being asked about, undefined that
    // nothing was sent at all.
    focused: () => bridge.sentOn(EventsDescriptor.SetFirmwareUpdateFocusedDeviceId).at(-1)?.[0],
  };
}

describe('UpdateFlowService', () => {
  it('asks about the version that is prescribed by then, and about none that is no longer needed', async () => {
    const { bridge, flow, press, settle } = await open();
    const appUpdateStatus = {} as MorvaAppUpdateStatus;
    const prescribe = async (changes: Partial<DeviceFirmware>) => {
      // Built from the original device, not from the former changes, so the second call makes the
      // update required again.
      const devices = [{ ...device, ...changes }];
      bridge.push(EventsDescriptorDevice.UpdateDataRefresh, { devices, updatesCount: 1, appUpdateStatus });
      await settle();
    };
    await flow.ask(row, Step.ConfirmAndOptionsUpdate);
    await prescribe({ isUpdateRequired: false });
    expect(flow.dialog()).toBeUndefined();

    await prescribe({ requiredFirmVer: version('1.5.0') });
    await flow.ask(row, Step.ConfirmAndOptionsUpdate);
    await settle();
    expect(JSON.stringify(flow.dialog())).toContain('1.5.0');
    await press('Start update');
    // row still names 2.0.0; the request has 1.5.0 because the service looks the device up by its
    // id among the refreshed rows.
    expect(bridge.sentOn(UpdatesEvents.UpdateFirmware)).toMatchObject([[{ firmVer: '1.5.0' }]]);
  });

  it('leads from the question to the end of an update', async () => {
    const { bridge, flow, press, reach, settle, focused } = await open();
    await flow.ask(row, Step.ConfirmAndOptionsUpdate);
    await settle();
    expect(focused()).toBe('1');

    const language = { guid: enumFirmwareOptionGUIDS.LANG, name: 'language', value: 2 };
    // Both options have the same guid, so the second one replaces the first and the request
    // carries one option.
    flow.chooseOption({ ...language, value: 1 });
    flow.chooseOption(language);
    await press('Start update');
    expect(bridge.sentOn(UpdatesEvents.UpdateFirmware)).toEqual([
      [{ deviceId: '1', serialNumber: 'A1', firmVer: '2.0.0', options: [language] }],
    ]);
    expect(await reach(State.Progress, { progress: 40 })).toBe('Updating 40%');
    const deviceFirmware = { ...device, customName: 'Ada' };
    expect(await reach(State.FinishedWithNoAction, { deviceFirmware })).toBe('Ada updated');
    expect(flow.dialog()!.text).toEqual(['Firmware 2.0.0']);
    await press('OK');
    expect(flow.dialog()).toBeUndefined();
    expect(focused()).toBeNull();
  });

  it.each([
    ['Cancel', (test: Awaited<ReturnType<typeof open>>) => test.press('Cancel')],
    [
      'leaving the page',
      async ({ flow, settle }: Awaited<ReturnType<typeof open>>) => {
        flow.leave();
        await settle();
      },
    ],
    [
      'unplugging the device',
      async ({ bridge, settle }: Awaited<ReturnType<typeof open>>) => {
        bridge.push(EventsDescriptor.DeviceDettached, '1');
        await settle();
      },
    ],
  ])('%s takes the question back and frees the program', async (_what, leave) => {
    const test = await open();
    await test.flow.ask(row, Step.ConfirmAndOptionsUpdate);
    await test.settle();
    await leave(test);
    expect(test.flow.dialog()).toBeUndefined();
    expect(test.focused()).toBeNull();
  });

  // The three answers take the three ways through failureText: a sentence without a colon, a
  // status that means cancelled, and a colon followed by something that is no number.
  it.each([
    ['Another update is in progress', ['Another update is in progress.']],
    ['FWU:3:0', ['Unfortunately, something went wrong', 'Firmware Update Cancelled!']],
    ['Error: no answer', ['There was a problem', 'network connection', 'try again']],
  ])('explains once why an update could not begin: "%s"', async (answer, text) => {
    const { flow, press, settle } = await open({ answer });
    await flow.ask(row, Step.ConfirmAndOptionsUpdate);
    await settle();
    await press('Start update');
    expect(flow.dialog()!.text).toEqual(text.map((part) => expect.stringContaining(part)));
    await press('Close');
    expect(flow.dialog()).toBeUndefined();
  });

  // Code 22 isn't the one for the charging case, so the title and text of the action itself are
  // shown.
  const action = { code: 22, type: ReturnCodeType.Error, title: 'Not updated', text: 'Connect it again.' };
  it.each([
    [State.Error, { failure: 'unplugged' as const }, 'The device was disconnected'],
    [State.Error, {}, 'something went wrong'],
    [State.RequirePostInstallAction, { action }, 'Connect it again.'],
  ])('leaves it to an update that has begun to explain its end: %s %o', async (end, why, text) => {
    // Replaced below by the resolve function of the promise, which lets the test hold the answer
    // back until the state has come.
    let answer = (_reason: string) => {};
    const { flow, press, reach, settle } = await open({
      answer: new Promise((resolve) => (answer = resolve)),
    });
    await flow.ask(row, Step.ConfirmAndOptionsUpdate);
    await settle();
    await press('Start update');
    await reach(end, why);
    // Taken alone, this answer would lead to the general failure text, since it has a colon and no
    // number after it. It is dropped because the update state already carries the id of this
    // device.
    answer('NetworkError: Please check internet connection!');
    await settle();
    expect(flow.dialog()!.text).toEqual(['Altus', expect.stringContaining(text)]);
    // Taken from the dialog, as the label is Close for a failure and OK for an action.
    await press(flow.dialog()!.buttons[0].text);
    expect(flow.dialog()).toBeUndefined();
  });

  it('updates a device for another language, and otherwise says that it installs the same firmware again', async () => {
    const { bridge, flow, settle } = await open();
    const current = { ...device, isUpdateRequired: false };
    const appUpdateStatus = {} as MorvaAppUpdateStatus;
    // Without this the service would find the device as first listed, which requires an update,
    // and would not speak of reinstalling.
    bridge.push(EventsDescriptorDevice.UpdateDataRefresh, {
      devices: [current],
      updatesCount: 0,
      appUpdateStatus,
    });
    const buttons = async () => {
      await settle();
      return flow.dialog()!.buttons.map(({ text }) => text);
    };
    await flow.ask(current as DeviceUpdateRow, Step.SettingsWithoutUpdate);
    expect(await buttons()).toEqual(['Cancel', 'Reinstall firmware']);
    // The chosen language isn't among the options of the listed device, which is what turns a
    // reinstallation into an update.
    flow.chooseOption({ guid: enumFirmwareOptionGUIDS.LANG, name: 'language', value: 2 });
    expect(await buttons()).toEqual(['Cancel', 'Start update']);
  });

  it('leaves nobody to put off the update of a device that is gone', async () => {
    const { bridge, flow, settle } = await open();
    flow.askWhenInstead({ ...row, customName: 'Ada' }); // as the page lists it
    expect(flow.dialog()).toMatchObject({ title: 'Postpone update', text: ['Ada'] });
    bridge.push(EventsDescriptor.DeviceDettached, '1');
    await settle();
    expect(flow.dialog()).toBeUndefined();
  });

  it('puts nothing off once the organisation has forbidden it', async () => {
    const settings: MorvaAppSetting[] = [];
    const { bridge, flow, settle } = await open({ settings });
    flow.askWhenInstead(row);
    await settle();
    expect(flow.dialog()?.title).toBe('Postpone update');
    settings.push({ key: appSettingKeys.KEY_FIRMWARE_AUTOUPDATE_POSTPONE, value: false, locked: true });
    bridge.push(AppGeneralEvents.SendManagedAppSettingsUpdated);
    await settle();
    expect(flow.dialog()).toBeUndefined();
  });

  it('shows an update that started by itself, whatever the user was about to do', async () => {
    const { flow, press, reach } = await open();
    flow.askWhenInstead(row);
    expect(await reach(State.Downloading, { isForcedUpdate: true })).toBe('Downloading the firmware');
    // This button aborts the running update. The postpone question was dropped when the update
    // began, so nothing shows up again at State.None.
    await press('Cancel');
    expect(await reach(State.None)).toBeUndefined();
  });

  it('tells the version of a file, and offers what it brings', async () => {
    const languages = [1, 2].map((id) => ({ id, value: `Language ${id}` }));
    const info = {
      deviceName: 'Altus',
      releases: [{ version: '4.0.0', releaseDate: '2026-01-01', languages }],
    };
    const { bridge, flow, press, reach, settle } = await open({ info });
    // A path ending in .img would skip the description, and there would be no version to tell.
    await flow.askAboutFile(row, '/a/altus.zip');
    await settle();
    expect(flow.dialog()!.text![0]).toContain('to version 4.0.0');
    await press('Start update');
    expect(bridge.sentOn(UpdatesEvents.UpdateFirmwareFromFile)[0][0]).toMatchObject({
      firmFile: '/a/altus.zip',
      firmVer: '4.0.0',
    });
    // The explicit undefined marks an update from a file, so the service reports 4.0.0, remembered
    // at the start, instead of the 2.0.0 of the device.
    await reach(State.FinishedWithNoAction, { isForcedUpdate: undefined });
    expect(flow.dialog()!.text).toEqual(['Firmware 4.0.0']);
  });

  it('has earbuds put into their case', async () => {
    const { bridge, flow, press, reach, settle } = await open({ isEarbud: true });
    await flow.ask(row, Step.ConfirmAndOptionsUpdate);
    await settle();
    await press('Start update');
    expect(await reach(State.Progress, { progress: 7 })).toBe('Downloading the firmware 7%');
    const action = { code: 28, type: ReturnCodeType.Info, title: '', text: '' };
    expect(await reach(State.RequirePostInstallAction, { action })).toBe('Ready to install');
    const next = () => flow.dialog()!.buttons.at(-1)!;
    expect(next()).toMatchObject({ text: 'Next', isDisabled: true });
    bridge.push(EventsDescriptor.DeviceDettached, '1');
    expect(next().isDisabled).toBe(false);
    await press('Next');
    expect(flow.dialog()!.title).toBe('Updating the earbuds');
  });

  it('goes on with earbuds that were in their case before the page was opened', async () => {
    // No question is asked: the id comes from the update state, and as no device is attached, Next
    // is enabled from the start.
    const { flow, reach } = await open({ isEarbud: true, attached: [] });
    await reach(State.RequirePostInstallAction, {
      action: { code: 28, type: ReturnCodeType.Info, title: '', text: '' },
    });
    expect(flow.dialog()!.buttons.at(-1)).toMatchObject({ text: 'Next', isDisabled: false });
  });

  it.each([
    ['drops the offer to recover a device that is unplugged: it comes back as another one', true, undefined],
    [
      'keeps telling how to recover a device by hand, which begins with unplugging it',
      false,
      'Recover Altus',
    ],
  ])('%s', async (_promise, isAutomaticRecoveryPossible, title) => {
    const { bridge, flow, settle } = await open();
    await flow.ask(
      { ...row, isInFirmwareUpdateMode: true, isAutomaticRecoveryPossible },
      Step.FirmwareRecovery,
    );
    // Both ways of recovery have this title; they differ in whether a 'start' button is offered,
    // and that decides what unplugging does.
    expect(flow.dialog()?.title).toBe('Recover Altus');
    bridge.push(EventsDescriptor.DeviceDettached, '1');
    await settle();
    expect(flow.dialog()?.title).toBe(title);
  });

  it('starts nothing without the updater', async () => {
    const { flow, settle, focused } = await open({ hasUpdater: false });
    await flow.ask(row, Step.ConfirmAndOptionsUpdate);
    await settle();
    expect(flow.dialog()!.title).toBe('Critical files are missing');
    // The missing files are reported by a flow without a device, so none is announced as being
    // asked about.
    expect(focused()).toBeNull();
  });

  it('forgets an end that the user has seen also for other windows', async () => {
    const { bridge, press, reach } = await open();
    await reach(State.FinishedWithNoAction);
    await press('OK');
    // One message despite the double click, since the first press already takes the dialog away.
    expect(bridge.sentOn(UpdatesEvents.ResetUpdateState)).toHaveLength(1);
    expect(TestBed.inject(UpdatesService).updateState().type).toBe(State.None);
  });
});
