import { changed, registerPart } from '../../controls';
import { setBattery } from './calls/battery';
import { setStreaming } from './calls/camera';
import { guardCable, setCable } from './calls/network';
import { modelNamed } from './desk';
import type { SimulatedDevice } from './device';
import type { DeviceEvents } from './events';
import type { Trouble } from '../../kit/link';
import { type Changes, merge } from '../../kit/merge';
import type { DeviceModel } from './model';
import { panelOf } from './panel';
import { Refusal } from './refusal';
import { clearDesk, theDesk } from './the-desk';
import { videoInputsOf } from './video-inputs';
import { enumAPIReturnCode } from './vocabulary';
import { setBoomArm, setLineBusy } from './wearer';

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

  /** A headset that is behind a dongle is plugged in, too, to be charged. */
  plugCable: (id: number): number => theDesk().attach(find(id)).deviceID,

  raise<Name extends keyof DeviceEvents>(id: number, event: Name, ...args: DeviceEvents[Name]): void {
    find(id).raise(event, ...args);
  },

  failNext: (id: number, call: string, code = enumAPIReturnCode.System_Error) =>
    trouble(id, call, { fail: new Refusal(code) }),
  /** The call gets no answer until the device is gone. */
  stallNext: (id: number, call: string) => trouble(id, call, { stall: true }),
  delayNext: (id: number, call: string, ms: number) => trouble(id, call, { delay: ms }),

  setBattery: (id: number, levelInPercent: number, isCharging = false) =>
    change(id, (device) => setBattery(device, { levelInPercent, isCharging })),
  /** Another program opens or closes the camera. */
  setStreaming: (id: number, isStreaming: boolean) =>
    change(id, (device) => setStreaming(device, isStreaming)),
  setCable: (id: number, hasCable: boolean) => change(id, (device) => setCable(device, hasCable)),
  /** The wired network wants a login, or a certificate. */
  guardCable: (id: number, isGuarded: boolean) => change(id, (device) => guardCable(device, isGuarded)),

  setLineBusy: (id: number, isBusy: boolean) => change(id, (device) => setLineBusy(device, isBusy)),
  setBoomArm: (id: number, isGood: boolean) => change(id, (device) => setBoomArm(device, isGood)),
};

function change(id: number, work: (device: SimulatedDevice) => void): void {
  const device = find(id);
  work(device);
  device.changed();
}

function trouble(id: number, call: string, what: Trouble): void {
  find(id).link?.trouble(call, what);
}

/** Returns the way to end it: then nothing is simulated any more. */
export function offerControls(): () => void {
  const desk = theDesk();
  registerPart({
    name: 'devices',
    commands,
    panel: () => panelOf(desk),
    videoInputs: () => desk.attached.flatMap(videoInputsOf),
  });
  desk.events.on('change', changed);
  return clearDesk;
}
