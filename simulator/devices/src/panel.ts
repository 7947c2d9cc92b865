/*
 * Turns the state of the desk into rows of buttons, computed anew on each call. An attached
 * connection gets the actions whose `when` holds for it, in the order of the list; a data file
 * without an attached device gets a single button to plug it in. A button carries just a command
 * name and arguments, to be matched with the functions in `commands`.
 */
import type { PanelRow } from '../../controls';
import { models } from '../data';
import type { commands } from './controls';
import type { Desk } from './desk';
import type { SimulatedDevice } from './device';
import { isArmMisplaced, isInCall } from './wearer';

interface Action {
  label: string;
  command: keyof typeof commands;
  /**
   * They follow the device id: `[80, true]` for device 4 becomes `setBattery(4, 80, true)`.
   */
  args?: unknown[];
  /** Offered while this is true. */
  when(device: SimulatedDevice): boolean;
}

const isHeadset = ({ model }: SimulatedDevice) => model.picture === 'headset' && !model.isNonZorDevice;
const hasLog = (device: SimulatedDevice) => isHeadset(device) && device.has('Logging');

const actions: Action[] = [
  { label: 'Unplug', command: 'detach', when: ({ link }) => !link?.parent },
  { label: 'Switch off', command: 'detach', when: ({ link }) => Boolean(link?.parent) },
  {
    label: 'Plug in cable',
    command: 'plugCable',
    // `connections` holds just the linked ones, so a headset that is on its cable as well counts 2
    // and isn't offered it again.
    when: ({ link, connections }) => Boolean(link?.parent) && connections.length === 1,
  },
  {
    label: 'Empty battery',
    command: 'setBattery',
    args: [9],
    // The command sets 9, which is not above 15, so the button goes away once it is used.
    when: ({ state }) => state.battery !== undefined && state.battery.levelInPercent > 15,
  },
  {
    label: 'Charge',
    command: 'setBattery',
    args: [80, true],
    // Compared with `false` because a device without a battery yields `undefined` and must not get
    // the button.
    when: ({ state }) => state.battery?.isCharging === false,
  },
  {
    label: 'Start call',
    command: 'setLineBusy',
    args: [true],
    when: (device) => isHeadset(device) && !isInCall(device),
  },
  { label: 'End call', command: 'setLineBusy', args: [false], when: isInCall },
  {
    label: 'Misplace microphone',
    command: 'setBoomArm',
    args: [false],
    when: (device) => hasLog(device) && !isArmMisplaced(device),
  },
  {
    label: 'Place microphone',
    command: 'setBoomArm',
    args: [true],
    when: isArmMisplaced,
  },
  {
    label: 'Use in another program',
    command: 'setStreaming',
    args: [true],
    when: ({ state }) => state.camera !== undefined && !state.camera.isStreaming,
  },
  {
    label: 'End its use',
    command: 'setStreaming',
    args: [false],
    when: ({ state }) => state.camera?.isStreaming === true,
  },
  {
    label: 'Pull network cable',
    command: 'setCable',
    args: [false],
    when: ({ state }) => state.network?.ethernet.hasCable === true,
  },
  {
    label: 'Plug in network cable',
    command: 'setCable',
    args: [true],
    // Without a network part this is `undefined`, so neither cable button shows.
    when: ({ state }) => state.network?.ethernet.hasCable === false,
  },
  {
    label: 'Guard wired network',
    command: 'guardCable',
    args: [true],
    when: ({ state }) => state.network !== undefined && !state.network.ethernet.login,
  },
  {
    label: 'Open wired network',
    command: 'guardCable',
    args: [false],
    when: ({ state }) => state.network?.ethernet.login !== undefined,
  },
];

/** What a person at the simulated desktop sees of the devices: those that are attached, then the others. */
export function panelOf({ attached }: Desk): PanelRow[] {
  // These are names of data files, not of single devices: three devices attached from one file
  // give three rows, and that file has no row to plug in.
  const present = new Set(attached.map(({ device }) => device.name));
  return [
    ...attached.map(({ device, handle }) => ({
      label: handle.deviceName,
      detail: detailsOf(device),
      buttons: actions
        .filter(({ when }) => when(device))
        .map(({ label, command, args = [] }) => ({ label, command, args: [handle.deviceID, ...args] })),
    })),
    ...Object.entries(models)
      .filter(([name]) => !present.has(name))
      .map(([name, { deviceName }]) => ({
        label: deviceName,
        buttons: [{ label: 'Plug in', command: 'attach', args: [name] }],
      })),
  ];
}

function detailsOf({ model, link, state: { battery } }: SimulatedDevice): string {
  // A headset on both ways has two rows, and this text tells them apart.
  const way = link?.parent ? `through ${link.parent.model.deviceName}` : model.connectionType;
  return battery ? `${way}, ${battery.levelInPercent} %` : way;
}
