import { enumAPIReturnCode } from '@shared/models/sdk-enums';
import { changed, registerPart } from '../../controls';
import { models } from '../data';
import { clearDesk, theDesk } from './conditions';
import type { DeviceEvents } from './events';
import type { DeviceModel } from './model';

/** What a test, or a person at the simulated desktop, may do to the devices. `id` is the number of an attached one. */
export const commands = {
  /** Plugs in the device of a data file, with changes to it if any, and answers its id. */
  attach(name: string, overrides: Partial<DeviceModel> = {}): number {
    const desk = theDesk();
    return desk.attach(desk.device({ ...modelNamed(name), ...overrides })).deviceID;
  },

  /** Plugs in many headsets in one go. */
  attachMany(count: number, name = 'altus-65'): number[] {
    const { ESN, deviceName } = modelNamed(name);
    return Array.from({ length: count }, (_, index) =>
      commands.attach(name, { ESN: `${ESN}-${index + 1}`, deviceName: `${deviceName} (${index + 1})` }),
    );
  },

  detach(id: number): void {
    const desk = theDesk();
    desk.detach(desk.find(id).device);
  },

  raise<Name extends keyof DeviceEvents>(id: number, event: Name, ...args: DeviceEvents[Name]): void {
    theDesk()
      .find(id)
      .device.raise(event, ...args);
  },

  failNext(id: number, call: string, code: enumAPIReturnCode = enumAPIReturnCode.System_Error): void {
    theDesk().find(id).device.link?.trouble(call, { fail: code });
  },

  /** The call gets no answer until the device is gone. */
  stallNext(id: number, call: string): void {
    theDesk().find(id).device.link?.trouble(call, { stall: true });
  },

  delayNext(id: number, call: string, ms: number): void {
    theDesk().find(id).device.link?.trouble(call, { delay: ms });
  },

  list: () => theDesk().attached.map(({ handle }) => ({ ...handle })),

  /** Unplugs everything and makes all devices forget what they were told. */
  reset(): void {
    const desk = theDesk();
    for (const { device } of desk.attached) desk.detach(device);
    desk.forget();
  },
};

function modelNamed(name: string): DeviceModel {
  const model = models[name];
  if (!model) throw new Error(`No data file describes a device "${name}"`);
  return model;
}

export function offerControls(): () => void {
  registerPart({ name: 'devices', commands, panel });
  theDesk().events.on('change', changed);
  return clearDesk;
}

function panel() {
  const attached = theDesk().attached.map(({ device, handle }) => ({
    label: handle.deviceName,
    detail: `id ${handle.deviceID}, ${device.model.connectionType}`,
    buttons: [{ label: 'Unplug', command: 'detach', args: [handle.deviceID] }],
  }));
  const present = new Set(theDesk().attached.map(({ device }) => device.model.ESN));
  const others = Object.entries(models)
    .filter(([, { ESN }]) => !present.has(ESN))
    .map(([name, { deviceName }]) => ({
      label: deviceName,
      buttons: [{ label: 'Plug in', command: 'attach', args: [name] }],
    }));
  return [...attached, ...others];
}
