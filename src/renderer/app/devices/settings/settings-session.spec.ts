/*
 * Runs a real `SettingsSession` against a faked bridge and checks which rows it shows, how
 * prescriptions reach them and when a row's dialog opens. `open` creates the session, waits for
 * its first answers and hands out functions that read its state anew. Each test names only the
 * bridge answers that differ from the defaults. Dialogs are judged by the component the session
 * would show and by the questions that were asked.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import {
  DeviceManagementEvents,
  EventsDescriptorDevice,
  ManagedDevicesEvents,
  VideoStreamingEvents,
} from '@shared/events';
import {
  CustomSettingDropdown,
  DeviceSettingCustomControl,
  EditButtonTypes,
  type MorvaDeviceSetting,
  type SerializedDevice,
  customSettingGuids,
  deviceSettingGuids,
  hybridSettingKeys,
} from '@shared/models';
import { installBridge } from '../../../testing/fake-bridge';
import { QuestionsService } from '../../controls/dialogs/questions.service';
import { type SettingDialogName, settingDialogs } from './dialogs/setting-dialogs';
import { SettingsSession } from './settings-session';

/**
 * The mocked loaders in `settingDialogs` give this component, and the tests compare
 * `dialogComponent` with it by identity, so no real dialog has to load.
 */
@Component({ template: '' })
class Dialog {}

const { EditButton, Label } = DeviceSettingCustomControl;

/**
 * The guid is the name unless `more` says otherwise, so one word serves both to find a row and to
 * prescribe it. The cast covers the fields that are left out.
 */
const row = (name: string, more: Partial<MorvaDeviceSetting> = {}) =>
  ({
    guid: name,
    name,
    groupName: 'General',
    customCntrlType: Label,
    currValue: 0,
    ...more,
  }) as MorvaDeviceSetting;

/**
 * Named after its edit type, so that `rowOf` finds it by the same constant that picks the dialog.
 */
const button = (customEditType: EditButtonTypes) =>
  row(customEditType, { customCntrlType: EditButton, customEditType });

const camera = { deviceId: '1', deviceName: 'Vidora', isVideoSupported: true } as SerializedDevice;

describe('The open settings of a device', () => {
  // `settingDialogs` is one object for all tests; a mocked loader left on it would reach the next
  // one.
  afterEach(() => vi.restoreAllMocks());

  async function open(settings: MorvaDeviceSetting[], answers = {}, device = camera) {
    // The test's own answers are spread last and replace these defaults: nothing prescribed, no
    // uploads supported.
    const bridge = installBridge({
      [EventsDescriptorDevice.GetManagedDeviceSettings]: () => [],
      [DeviceManagementEvents.GetManagedDeviceHybridSettings]: () => [],
      [DeviceManagementEvents.GetDeviceIsRingtoneUploadSupported]: () => [false],
      [DeviceManagementEvents.GetDeviceIsImageUploadSupported]: () => [false],
      ...answers,
    });
    TestBed.configureTestingModule({ providers: [provideRouter([])] });
    // The fields of the session call `inject`, which throws outside an injection context.
    const session = TestBed.runInInjectionContext(
      () => new SettingsSession(signal(device), signal(settings)),
    );
    // `waitFor` repeats the tick until it no longer throws; the tick runs the effects that the
    // session has set up.
    await vi.waitFor(() => TestBed.tick());
    // One turn of the timer queue lets promises that are already answered run their callbacks, so
    // rows that depend on them are there before the first check.
    await new Promise((resolve) => setTimeout(resolve));
    // A function, because every edit or reload makes new row objects; a list kept from before
    // would show old values.
    const rows = () => session.tabs().flatMap((tab) => tab.rows);
    return {
      bridge,
      session,
      tabs: () =>
        session
          .tabs()
          .map(({ title, rows }) => [
            title,
            ...rows.map(({ own, hybrid }) => own?.setting.name ?? hybrid!.name),
          ]),
      // Throws at once if no row of the device has that name. Rows that the program adds are not
      // found here.
      rowOf: (name: string) => rows().find(({ own }) => own?.setting.name === name)!.own!,
    };
  }

  it('add what the program does for a base, locked as the organisation says', async () => {
    const { session, tabs } = await open([row('Name')], {
      [DeviceManagementEvents.GetDeviceIsRingtoneUploadSupported]: () => [true],
      [DeviceManagementEvents.GetDeviceIsImageUploadSupported]: () => [true],
      [DeviceManagementEvents.GetManagedDeviceHybridSettings]: () => [
        { id: hybridSettingKeys.KEY_ONDRIX_SYNC_TIME, value: 'On' },
      ],
    });

    // The second tab, because the rows that the program adds come after those of the device.
    expect(tabs()[1]).toEqual([
      'Custom Settings',
      'Personal Base Ringtone',
      'Personal Base Screen Image',
      'Sync device clock with computer',
    ]);
    // Only the clock row was prescribed, so the lock must not spread to the other two.
    expect(session.tabs()[1].rows.map(({ hybrid }) => hybrid?.isLocked)).toEqual([false, false, true]);
  });

  it('show everything else when a question fails', async () => {
    // Each upload question catches its own failure and counts as unsupported. The failed image
    // question therefore costs only its own row, and the ringtone row still appears.
    const { tabs } = await open([row('Name'), row('Teams', { groupName: 'Softphone' })], {
      [EventsDescriptorDevice.GetManagedDeviceSettings]: () => Promise.reject(new Error('no answer')),
      [DeviceManagementEvents.GetDeviceIsImageUploadSupported]: () => Promise.reject(new Error('no answer')),
      [DeviceManagementEvents.GetDeviceIsRingtoneUploadSupported]: () => [true],
    });
    expect(tabs()).toEqual([
      ['General', 'Name'],
      ['Softphone', 'Teams'],
      ['Custom Settings', 'Personal Base Ringtone'],
    ]);
  });

  it('say nothing of softphones for a headset on the computer’s own Bluetooth', async () => {
    const headset = { ...camera, isDeviceBluetoothNative: true };
    const { tabs } = await open([row('Name'), row('Teams', { groupName: 'Softphone' })], {}, headset);
    // The tab goes with its only row, since tabs are made from the rows that remain.
    expect(tabs()).toEqual([['General', 'Name']]);
  });

  it('lead from the network settings to the chosen connection, saved or not', async () => {
    const { OFF, ETHERNET, WLAN } = CustomSettingDropdown;
    // The session looks this row up by its guid, so the name alone would not do; the name is still
    // what `rowOf` searches for.
    const type = row('Network type', {
      guid: customSettingGuids.SETTING_CUSTOM_SELECTED_NETWORK_CONFIGURATION_DROPDOWN,
      currValue: ETHERNET.key,
    });
    const { session, rowOf } = await open([type, button(EditButtonTypes.ConnectionSetup)]);
    const opens = () => session.dialogOf(rowOf('ConnectionSetup'));

    expect(opens()).toBe('Ethernet');
    // Nothing is written here: the dialog follows the edited value, not the one on the device.
    session.edit(rowOf('Network type'), WLAN.key);
    expect(opens()).toBe('Wlan');
    session.edit(rowOf('Network type'), OFF.key);
    expect(opens()).toBeUndefined();
  });

  // The ids sent along say whom the news is about; an empty list stands for every device.
  it.each([
    ['this device', [camera.deviceId]],
    ['all devices', []],
  ])('show the value that is prescribed meanwhile for %s, not only the lock', async (_which, about) => {
    // The faked answer reads this variable on each call, so changing it later changes what the
    // organisation prescribes.
    let managed: { id: string }[] = [];
    const { bridge, rowOf } = await open([row('Sidetone', { currValue: 1 })], {
      [EventsDescriptorDevice.GetManagedDeviceSettings]: () => managed,
      // Only a reload asks for this. The first rows come from the signal, so a value of 0 proves
      // that the rows were read again.
      [EventsDescriptorDevice.GetDeviceSettings]: () => [row('Sidetone', { currValue: 0 })],
    });
    expect(rowOf('Sidetone')).toMatchObject({ value: 1, isLocked: false });

    managed = [{ id: 'Sidetone' }];
    const push = (...about: string[]) =>
      bridge.push(ManagedDevicesEvents.UpdateManagedDeviceSettingsComplete, [], ...about);
    // News about another device must not cause a read.
    push('another device');
    expect(bridge.sentOn(EventsDescriptorDevice.GetDeviceSettings)).toEqual([]);
    push(...about);
    // The lock and the new value arrive by separate requests, so the check repeats until both are
    // there.
    await vi.waitFor(() => expect(rowOf('Sidetone')).toMatchObject({ value: 0, isLocked: true }));
  });

  // What counts is the answer to the streaming question: the first two cases get `false` and open
  // the dialog, whatever the device says of itself, and the third gets `true` and stays shut.
  it.each([
    ['one that cannot tell whether it streams', false, false],
    ['one that is free', true, false],
    ['one in a call', true, true],
  ])('edit a preset of a video bar: %s', async (_case, isAndroidVideoBarStreaming, isInCall) => {
    vi.spyOn(settingDialogs, EditButtonTypes.PTZPreset1).mockResolvedValue(Dialog);
    const { session, rowOf } = await open(
      [button(EditButtonTypes.PTZPreset1)],
      { [DeviceManagementEvents.GetDeviceStreamingStatus]: () => [isInCall] },
      { ...camera, isAndroidVideoBar: true, isAndroidVideoBarStreaming },
    );
    await session.openDialog(rowOf(EditButtonTypes.PTZPreset1));
    expect(session.dialogComponent()).toBe(isInCall ? undefined : Dialog);
  });

  // Each case gives the dialog, the answers that differ from those of a free camera, and the title
  // of the expected refusal, or `undefined` if the dialog opens.
  it.each<[string, EditButtonTypes & SettingDialogName, Record<string, () => unknown>, string | undefined]>([
    ['a preset while the camera is free', EditButtonTypes.PTZPreset1, {}, undefined],
    [
      'a preset during a call',
      EditButtonTypes.PTZPreset1,
      { [DeviceManagementEvents.GetDeviceStreamingStatus]: () => [true] },
      'Setup not possible right now',
    ],
    [
      'a preset during our own preview',
      EditButtonTypes.PTZPreset1,
      {
        // The camera streams, but an active stream id shows that the program itself is the one
        // watching, so the preset may be edited.
        [DeviceManagementEvents.GetDeviceStreamingStatus]: () => [true],
        [VideoStreamingEvents.GetActiveStreamId]: () => 'preview',
      },
      undefined,
    ],
    [
      'the whiteboard in a narrow view',
      EditButtonTypes.WhiteboardSetup,
      {
        // The current value 2 is not the key 0 that the list gives for 180°, so the whiteboard is
        // refused.
        [EventsDescriptorDevice.GetDeviceSettingDetails]: () =>
          row('FOV', {
            guid: deviceSettingGuids.FOV,
            currValue: 2,
            listKeyValue: [{ key: 0, value: '180°' }],
          }),
      },
      'Field of view must be 180°',
    ],
    [
      'the room boundary during a call',
      EditButtonTypes.RoomBoundarySetup,
      { [DeviceManagementEvents.GetDeviceStreamingStatus]: () => [true] },
      'An Roomwise cannot be set up when the Vidora is in use.',
    ],
  ])('%s', async (_case, name, answers, refusal) => {
    vi.spyOn(settingDialogs, name).mockResolvedValue(Dialog);
    const { session, rowOf } = await open([button(name)], {
      [DeviceManagementEvents.GetDeviceStreamingStatus]: () => [false],
      ...answers,
    });

    await session.openDialog(rowOf(name));

    // The session doesn't wait for the user's reply, so the question is still open when
    // `openDialog` has ended.
    const asked = TestBed.inject(QuestionsService).asked();
    expect(asked.map(({ question }) => question.title)).toEqual(refusal ? [refusal] : []);
    expect(session.dialogComponent()).toBe(refusal ? undefined : Dialog);
  });

  // A failed streaming question must lead to the advice to reconnect, not to the claim that the
  // camera is in use.
  it.each([
    EditButtonTypes.PTZPreset1,
    EditButtonTypes.ImageQuality,
    EditButtonTypes.WhiteboardSetup,
    EditButtonTypes.RoomBoundarySetup,
  ])('do not take a silent camera for one in use: %s', async (name) => {
    const { session, rowOf } = await open([button(name)], {
      [DeviceManagementEvents.GetDeviceStreamingStatus]: () => Promise.reject(new Error('no answer')),
    });

    await session.openDialog(rowOf(name));

    const [{ question }] = TestBed.inject(QuestionsService).asked();
    expect(question.text).toEqual(['The device does not answer. Disconnect it and connect it again.']);
    // As long as `dialog` is set, `openDialog` returns early; if it stayed set, no other row could
    // open its dialog.
    expect(session.dialog()).toBeUndefined();
  });

  it('say nothing of a refusal that comes when they are closed', async () => {
    const { session, rowOf } = await open([button(EditButtonTypes.PTZPreset1)], {
      [DeviceManagementEvents.GetDeviceStreamingStatus]: () => [true],
    });
    // Fetched before the reset, because afterwards `TestBed` would create a new service whose list
    // is empty in any case.
    const questions = TestBed.inject(QuestionsService);
    const opening = session.openDialog(rowOf(EditButtonTypes.PTZPreset1));
    // Destroys the injector while the camera check is under way. That aborts the session's signal,
    // and the refusal that follows is asked with an aborted signal and must not appear.
    TestBed.resetTestingModule();
    await opening;
    expect(questions.asked()).toEqual([]);
  });
});
