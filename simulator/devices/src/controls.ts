import { changed, type PanelRow, registerPart } from '../../controls';
import { models } from '../data';
import { setBattery } from './calls/battery';
import { setStreaming } from './calls/camera';
import { writeDevLog } from './calls/logs';
import { setCable } from './calls/network';
import { modelNamed } from './desk';
import type { SimulatedDevice } from './device';
import type { DeviceEvents } from './events';
import type { Trouble } from './link';
import { type Changes, merge } from './merge';
import type { DeviceModel } from './model';
import { clearDesk, theDesk } from './the-desk';
import { enumAPIReturnCode, enumDeviceBtnType } from './vocabulary';

const find = (id: number) => theDesk().find(id);

/** What a test, or a person at the simulated desktop, may do. `id` is the number of an attached device. */
export const commands = {
  /** Plugs in the device of a data file and answers its id. With changes it is another device of that kind. */
  attach(name: string, changes?: Changes<DeviceModel>): number {
    const desk = theDesk();
    const device = changes ? desk.make(name, merge(modelNamed(name), changes)) : desk.device(name);
    return desk.attach(device).deviceID;
  },

  /** Plugs in many devices of a kind in one go. */
  attachMany(count: number, name = 'altus-75'): number[] {
    const { ESN, deviceName } = modelNamed(name);
    return Array.from({ length: count }, (_, index) =>
      commands.attach(name, { ESN: `${ESN}-${index + 1}`, deviceName: `${deviceName} (${index + 1})` }),
    );
  },

  /** Pulls the cable, or switches a headset off that is behind a dongle. */
  detach: (id: number): void => theDesk().detach(find(id)),

  list: () => theDesk().attached.map(({ handle, device }) => ({ ...handle, dataFile: device.name })),

  /** Unplugs everything and makes all devices forget what they were told. */
  reset: (): void => theDesk().clear(),

  raise<Name extends keyof DeviceEvents>(id: number, event: Name, ...args: DeviceEvents[Name]): void {
    find(id).raise(event, ...args);
  },

  failNext: (id: number, call: string, code = enumAPIReturnCode.System_Error) =>
    trouble(id, call, { fail: code }),
  /** The call gets no answer until the device is gone. */
  stallNext: (id: number, call: string) => trouble(id, call, { stall: true }),
  delayNext: (id: number, call: string, ms: number) => trouble(id, call, { delay: ms }),

  setBattery: (id: number, levelInPercent: number, isCharging = false) =>
    setBattery(find(id), { levelInPercent, isCharging }),
  setStreaming: (id: number, isStreaming: boolean) => setStreaming(find(id), isStreaming),
  setCable: (id: number, hasCable: boolean) => setCable(find(id), hasCable),
  setLineBusy: (id: number, isBusy: boolean) =>
    find(id).raise('btnPress', enumDeviceBtnType.LineBusy, isBusy),
  /** Only a device whose log is enabled tells the position of its microphone. */
  setBoomArm: (id: number, isGood: boolean) => writeDevLog(find(id), isGood ? '01 01 01' : '01 01 00'),
};

function trouble(id: number, call: string, what: Trouble): void {
  find(id).link?.trouble(call, what);
}

/** Returns the way to end it: then nothing is simulated any more. */
export function offerControls(): () => void {
  registerPart({ name: 'devices', commands, panel });
  theDesk().events.on('change', changed);
  return clearDesk;
}

function panel(): PanelRow[] {
  const { attached } = theDesk();
  const present = new Set(attached.map(({ device }) => device.name));
  return [
    ...attached.map(({ device, handle }) => ({
      label: handle.deviceName,
      detail: device.link?.parent
        ? `through ${device.link.parent.model.deviceName}`
        : device.model.connectionType,
      buttons: buttonsOf(device, handle.deviceID),
    })),
    ...Object.entries(models)
      .filter(([name]) => !present.has(name))
      .map(([name, { deviceName }]) => ({
        label: deviceName,
        buttons: [{ label: 'Plug in', command: 'attach', args: [name] }],
      })),
  ];
}

function buttonsOf({ state, model, link }: SimulatedDevice, id: number): PanelRow['buttons'] {
  const button = (label: string, command: keyof typeof commands, ...args: unknown[]) => ({
    label,
    command,
    args: [id, ...args],
  });
  return [
    button(link?.parent ? 'Switch off' : 'Unplug', 'detach'),
    ...(state.battery
      ? [button('Low battery', 'setBattery', 9), button('Charge', 'setBattery', 80, true)]
      : []),
    ...(model.picture === 'headset'
      ? [button('Start call', 'setLineBusy', true), button('End call', 'setLineBusy', false)]
      : []),
    ...(state.camera
      ? [button('Use in another program', 'setStreaming', true), button('End its use', 'setStreaming', false)]
      : []),
    ...(state.network
      ? [button('Pull network cable', 'setCable', false), button('Plug it in', 'setCable', true)]
      : []),
  ];
}
