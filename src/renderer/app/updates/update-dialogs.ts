/*
 * Turns a snapshot of an update into a plain description of the one dialog to show, or undefined
 * when there is none. dialogOf tries its builders in a fixed order, for a running update, for what
 * the user is doing and for the end of an update, and takes the first description it gets. The
 * builders keep no state and do nothing themselves: a button just names an action, which the flow
 * service looks up and carries out. When that changes the service's signals, dialogOf runs again.
 */
import {
  type DeviceFirmware,
  DeviceFirmwareUpdateState as State,
  type FirmwareReturnCode,
  type FirmwareUpdateStateContext,
  ReturnCodeType,
  type UpdateFailure,
  ShowFirmwareUpdateStep as Step,
  enumFirmwareEventStatus,
} from '@shared/models';
import { type ButtonLook } from '../controls/button/button.component';
import { displayName } from '../devices/device-name';
import { webAddresses } from '../window/web-addresses';
import { type DeviceUpdateRow, isDeviceCanBeAutomaticallyUpdated } from './device-update-row';
import { type Postponement, type UpdateFlow, type UpdateQuestion } from './update-flow';
import { updatePhases } from './update-phases';

/** The updater asks for earbuds to be put into their case, where they finish the update by themselves. */
const PUT_IN_CASE = 28;

/**
 * The service holds a Record with these names as keys, so a new one needs a handler there before
 * it compiles. 'close' ends the user's flow, while 'forget' also drops the state of the last
 * update.
 */
export type DialogAction = 'close' | 'start' | 'postpone' | 'abort' | 'is-in-case' | 'forget';

export interface DialogButton {
  readonly text: string;
  readonly does: DialogAction;
  readonly look?: ButtonLook;
  readonly isDisabled?: boolean;
}

/** What a dialog shows, in this order; the last button is the likely one. */
export interface UpdateDialog {
  readonly title: string;
  readonly mark?: 'success' | 'exclamation';
  readonly text?: readonly string[];
  /** Where there is more to read: a sentence in which the middle part is the link. */
  readonly more?: { readonly sentence: readonly [string, string, string]; readonly address: string };
  /** In percent; `busy` while nobody knows. */
  readonly progress?: number | 'busy';
  readonly picture?: { readonly name?: string; readonly fallback: string };
  readonly question?: UpdateQuestion;
  readonly postponement?: Postponement;
  readonly errorCode?: number;
  readonly buttons: readonly DialogButton[];
}

/** A device whose update ends in its charging case. */
export interface Earbuds {
  readonly hasDetached: boolean;
  /**
   * Set by the user's press on Next, not reported by the device, and reset when an update starts
   * running.
   */
  readonly isInCase: boolean;
  readonly pictures: { readonly insert?: string; readonly closed?: string };
}

export interface Situation {
  readonly flow: UpdateFlow;
  readonly state: FirmwareUpdateStateContext;
  /** That the update installs, where it is known. */
  readonly version?: string;
  /**
   * Also undefined while the service is still looking for the pictures; until then the device is
   * treated like one without a case.
   */
  readonly earbuds?: Earbuds;
  readonly isOnline: boolean;
}

const cancel: DialogButton = { text: 'Cancel', does: 'close' };
const start: DialogButton = { text: 'Start update', does: 'start', look: 'primary' };
/** Helps a device that doesn't work as it should; whoever only looks at its options shouldn't do it by the way. */
const reinstall: DialogButton = { text: 'Reinstall firmware', does: 'start' };
/**
 * A dialog that comes from the stored update state needs 'forget': 'close' would leave that state
 * in place, and the same dialog would be built again.
 */
const ok = (does: DialogAction): DialogButton => ({ text: 'OK', does, look: 'primary' });

/** A running update goes before everything else, and what the user is doing before the end of the last update. */
export function dialogOf(situation: Situation): UpdateDialog | undefined {
  const { flow, state, earbuds } = situation;
  // The last branch bridges the time between the request and the first state of the running
  // update, when the step is ShowUpdate and the state tells nothing yet. It stands after endDialog
  // so that an end which has already arrived isn't hidden behind a preparing dialog.
  return (
    progressDialog(state, !!earbuds) ??
    flowDialog(situation) ??
    endDialog(situation) ??
    (flow.step === Step.ShowUpdate
      ? progressDialog({ type: State.Preparing, deviceFirmware: flow.device as DeviceFirmware }, !!earbuds)
      : undefined)
  );
}

// -- a running update

const abort: DialogButton = { text: 'Cancel', does: 'abort' };

function progressDialog(
  { type, progress = 0, deviceFirmware }: FirmwareUpdateStateContext,
  isEarbud: boolean,
): UpdateDialog | undefined {
  // The table decides what counts as running: a state without a phase gives undefined, and
  // dialogOf goes on to the flow.
  const phase = updatePhases[type];
  if (!phase) return undefined;
  const device = deviceFirmware?.deviceName ?? 'the device';
  // A percentage is shown only in this state: 40 gives a title ending in "40%" and a progress of
  // 40, whereas other phases show 'busy' rather than the default of 0.
  const isWriting = type === State.Progress;
  const title = isEarbud ? 'Downloading the firmware' : phase.title;
  return {
    title: isWriting ? `${title} ${progress}%` : title,
    progress: isWriting ? progress : 'busy',
    text: [
      isEarbud
        ? 'Do not switch off the earbuds or unplug the Bluetooth adapter while the firmware downloads.'
        : `Keep ${device} connected to the computer and switched on.`,
    ],
    buttons: phase.canBeAborted && !isEarbud ? [abort] : [],
  };
}

// -- the end of an update

const somethingWentWrong = 'Unfortunately, something went wrong while updating the device. Please try again.';

const failureTexts: Record<UpdateFailure, readonly string[]> = {
  unplugged: ['The device was disconnected. Connect it again, then repeat the update.'],
  'no network': [
    'The firmware could not be downloaded. The network connection may be interrupted.',
    'Check your connection, then try again.',
  ],
  'disk full': ['There is no space for the firmware on your disk. Free some, then try again.'],
  'not downloaded': ['The firmware could not be downloaded. Please try again later.'],
};

function endDialog({ state, version, earbuds }: Situation): UpdateDialog | undefined {
  const { type, action, failure, deviceFirmware } = state;
  switch (type) {
    case State.FinishedWithNoAction:
      return {
        mark: 'success',
        title: `${deviceFirmware?.deviceName ?? 'The device'} updated`,
        text: version ? [`Firmware ${version}`] : [],
        buttons: [ok('forget')],
      };
    case State.RequirePostInstallAction:
      // Code 28 leads to the case dialog only if the device is known to be earbuds; otherwise the
      // title and text that came with the action are shown. Without an action there is no dialog
      // from here.
      if (earbuds && action?.code === PUT_IN_CASE) return caseDialog(earbuds);
      return action && actionDialog(action);
    case State.Error:
      return failureDialog(failure ? failureTexts[failure] : [somethingWentWrong]);
    default:
      return undefined;
  }
}

/**
 * A run of line breaks splits the text once, so an empty line between two sentences doesn't become
 * an empty paragraph. The code is shown only for errors above zero: an error 22 appears, an Info
 * result with 28 doesn't.
 */
const actionDialog = ({ type, title, text, code }: FirmwareReturnCode): UpdateDialog => ({
  mark: 'exclamation',
  title,
  text: text.split(/\n+/),
  errorCode: type === ReturnCodeType.Error && code > 0 ? code : undefined,
  buttons: [ok('forget')],
});

/**
 * Two steps of one wait: first the request to insert the earbuds, then, after Next, the request to
 * keep the case shut. Next is enabled once the earbuds are gone from the connected devices.
 */
const caseDialog = ({ hasDetached, isInCase, pictures }: Earbuds): UpdateDialog =>
  isInCase
    ? {
        title: 'Updating the earbuds',
        picture: { name: pictures.closed, fallback: 'earbuds-updating-in-cradle.png' },
        text: [
          'Keep the charging case closed until its lights stop flashing. The update may take up to 20 minutes.',
        ],
        buttons: [ok('forget')],
      }
    : {
        title: 'Ready to install',
        picture: { name: pictures.insert, fallback: 'earbuds-ready-to-install.png' },
        text: [
          'Place both earbuds in the charging case and close the lid. The update then starts by itself.',
        ],
        buttons: [
          { text: 'Close', does: 'forget' },
          { text: 'Next', does: 'is-in-case', look: 'primary', isDisabled: !hasDetached },
        ],
      };

/**
 * Serves both a request that was refused and an update that failed on its way, so its button is
 * 'forget', which clears the flow and the state.
 */
const failureDialog = (text: readonly string[]): UpdateDialog => ({
  mark: 'exclamation',
  title: 'The update failed',
  text,
  buttons: [{ text: 'Close', does: 'forget', look: 'primary' }],
});

/** What the service process answers when an update couldn't begin: "source:status:code", or a sentence. */
export function failureText(answer: string): string[] {
  // "FWU:3:0" gives the status "3"; a sentence without a colon gives none and is shown as it
  // stands, with a full stop added.
  const [, status] = answer.split(':');
  if (status === undefined) return [`${answer}.`];
  // Other text with a colon, such as "Error: no answer", is parsed to NaN, which equals no status,
  // and so ends in the general text.
  if (Number.parseInt(status, 10) === enumFirmwareEventStatus.Cancelled)
    return [somethingWentWrong, 'Firmware Update Cancelled!'];
  return unknownFailure;
}

export const unknownFailure = [
  'There was a problem with the firmware update.',
  'The network connection may be interrupted, the device may not be supported, or the update file may be damaged.',
  'Please try again.',
];

// -- what the user is doing

function flowDialog({ flow, isOnline }: Situation): UpdateDialog | undefined {
  switch (flow.step) {
    case Step.None:
    case Step.ShowUpdate:
      return undefined;
    case Step.FWUProcessError:
      return failureDialog(flow.text);
    case Step.CriticalFilesMissing:
      return {
        mark: 'exclamation',
        title: 'Critical files are missing',
        text: ['Please reinstall Morva Pallex and try again.'],
        buttons: [ok('close')],
      };
    case Step.PostponeUpdate:
      return {
        title: 'Postpone update',
        text: [displayName(flow.device)],
        postponement: flow,
        buttons: [
          cancel,
          { text: 'Postpone', does: 'postpone', look: 'primary', isDisabled: flow.choice === undefined },
        ],
      };
    case Step.FirmwareRecovery:
      return recoveryDialog(flow, isOnline);
    case Step.UpdateFromFile:
      // The version sent with the request comes from the file's description, so starting has to
      // wait until that is read.
      if (!flow.file?.isBeingRead) return questionDialog(flow);
      return {
        title: questionTitle(flow),
        progress: 'busy',
        text: ['Unpacking files…'],
        buttons: [cancel, { ...start, isDisabled: true }],
      };
    default:
      return questionDialog(flow);
  }
}

const questionTitle = ({ step, device }: UpdateQuestion): string =>
  step === Step.SettingsWithoutUpdate ? 'Settings' : `Update ${displayName(device)}`;

const releaseNotes = ({ releaseNotes: address }: DeviceUpdateRow): UpdateDialog['more'] => ({
  sentence: ['Read the ', 'Release notes', ' to learn more.'],
  address,
});

/**
 * isReinstall is worked out by the service, for the settings step when neither a required update
 * nor a newly chosen option gives a reason for an update.
 */
const questionDialog = (flow: UpdateQuestion): UpdateDialog => ({
  title: questionTitle(flow),
  question: flow,
  text: questionText(flow),
  more: releaseNotes(flow.device),
  buttons: [cancel, flow.isReinstall ? reinstall : start],
});

/**
 * The manual variant must not offer 'start': the service closes the flow on unplugging if the
 * dialog has such a button, and here the text itself tells the user to unplug the device and has
 * to stay readable meanwhile.
 */
const recoveryDialog = (flow: UpdateQuestion, isOnline: boolean): UpdateDialog => {
  const title = `Recover ${flow.device.deviceName}`;
  if (isDeviceCanBeAutomaticallyUpdated(flow.device, isOnline))
    return {
      title,
      text: ['A firmware update is required to recover the device.', unusable(flow.device)],
      more: releaseNotes(flow.device),
      buttons: [cancel, start],
    };
  return {
    title,
    text: [
      'The firmware was not updated. Disconnect the device, connect it again and repeat the update.',
      'If that does not help, download a firmware file and install it with Morva Pallex.',
    ],
    more: {
      sentence: ['Your IT administrator or ', 'Morva Support', ' can help you.'],
      address: webAddresses.firmwareRecovery,
    },
    buttons: [ok('close')],
  };
};

const unusable = ({ deviceName }: DeviceUpdateRow): string =>
  `During the update you will not be able to use your ${deviceName} or Morva Pallex.`;

function questionText({ step, device, file }: UpdateQuestion): string[] {
  if (step === Step.SettingsWithoutUpdate)
    return [`Changes to the setting above require the ${device.deviceName} to be updated.`, unusable(device)];
  // For a file without a usable description fileText gives an empty list, and just the warning
  // about using the device remains.
  return [...(file ? fileText(device, file.info) : versionText(device)), unusable(device)];
}

const change = (what: string, from: string | undefined, to: string | undefined): string =>
  `The ${what} will be updated from version ${from} to version ${to}.`;

function versionText(device: DeviceUpdateRow): string[] {
  const { currentFirmVer: from, isInFirmwareUpdateMode } = device;
  const to = device.isFirmwareOndrixManaged ? device.requiredFirmVer : device.latestFirmVer;
  // In update mode, or without a child version, there is one sentence; otherwise there are two,
  // first for the headset, then for the base.
  if (!from?.child || isInFirmwareUpdateMode) return [change('firmware', from?.self, to?.self)];
  return [change('headset firmware', from.child, to?.child), change('base firmware', from.self, to?.self)];
}

function fileText(device: DeviceUpdateRow, info: NonNullable<UpdateQuestion['file']>['info']): string[] {
  const [release] = info?.releases ?? [];
  if (!info?.deviceName || !release) return [];
  return [
    change('firmware', device.currentFirmVer?.self, release.version),
    `${info.deviceName}, released ${release.releaseDate}`,
  ];
}
