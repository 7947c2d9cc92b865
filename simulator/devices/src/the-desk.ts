/*
 * Builds the desk on first use, plugs in the devices that the environment names and, if there is
 * memory, connects it to the updater's mailbox. Later callers get the same desk until it is
 * cleared; the next call then reads the environment anew.
 */
import { join } from 'node:path';
import { story } from '../data';
import { takeFirmwareNews } from './calls/firmware';
import { Desk } from './desk';
import { Memory, sdkFolder } from '../../kit/memory';
import { type Mailbox, openMailbox } from './updater-mailbox';

let desk: Desk | undefined;
let mailbox: Mailbox | undefined;

/** One for the process, as there is one computer. What lies on it is told by the environment: see README.md. */
export function theDesk(): Desk {
  return (desk ??= setDesk());
}

function setDesk(): Desk {
  const { SIMULATED_DEVICES, SIMULATED_DEVICES_MEMORY, SIMULATED_DEVICES_PACE } = process.env;
  const hasMemory = SIMULATED_DEVICES_MEMORY !== 'off';
  const memory = new Memory(hasMemory ? join(sdkFolder(), 'Devices') : undefined);
  const desk = new Desk(memory, Number(SIMULATED_DEVICES_PACE ?? 1));
  // Unset means the story, but an empty variable means no devices: '' splits into [''], which the
  // filter empties.
  const plugged = SIMULATED_DEVICES?.split(',').filter(Boolean) ?? story;
  for (const name of plugged) desk.attach(desk.device(name));
  if (hasMemory) {
    mailbox = openMailbox((news) => takeFirmwareNews(desk, news));
    desk.events.on('attach', mailbox.check);
  }
  return desk;
}

export function clearDesk(): void {
  mailbox?.close();
  desk?.dispose();
  mailbox = desk = undefined;
}
