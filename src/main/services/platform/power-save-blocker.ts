import { powerSaveBlocker } from 'electron';

let blocker: number | undefined;

const isBlocking = (id: number | undefined): id is number =>
  id !== undefined && powerSaveBlocker.isStarted(id);

/** Keeps the system from putting the program to sleep; the display may go dark. */
export function startPowerSaveBlocker(): void {
  if (!isBlocking(blocker)) blocker = powerSaveBlocker.start('prevent-app-suspension');
}

export function stopPowerSaveBlocker(): void {
  if (!isBlocking(blocker)) return;
  powerSaveBlocker.stop(blocker);
  blocker = undefined;
}
