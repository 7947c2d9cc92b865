import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { sdkFolder } from '../kit/memory';

/** How a run is to end, other than well. */
export interface Orders {
  exitCode?: number;
  /** The program dies in the middle, as if it were killed. */
  breaksOff?: boolean;
}

// The updater is a program of its own: what it is told lies in files.
const folder = () => join(sdkFolder(), 'Updater');
const ordersFile = () => join(folder(), 'orders.json');
const holdFile = () => join(folder(), 'hold');

function write(file: string, text: string): void {
  mkdirSync(folder(), { recursive: true });
  writeFileSync(file, text);
}

/** For the next run only. */
export const order = (orders: Orders): void => write(ordersFile(), JSON.stringify(orders));

export function takeOrders(): Orders {
  if (!existsSync(ordersFile())) return {};
  const orders = JSON.parse(readFileSync(ordersFile(), 'utf8')) as Orders;
  rmSync(ordersFile());
  return orders;
}

/** Runs stop in the middle until they are let go. */
export const hold = (): void => write(holdFile(), '');
export const letGo = (): void => rmSync(holdFile(), { force: true });
export const isHeld = (): boolean => existsSync(holdFile());
