/*
 * Holds a simulated battery state, whose changes go out as events, and the set of running
 * blockers, whose starts and stops are recorded.
 */
import type * as Electron from 'electron';
import { EventEmitter } from 'node:events';
import { changed } from '../../controls';
import { record } from './record';

class PowerMonitor
  extends EventEmitter
  implements Pick<Electron.PowerMonitor, 'isOnBatteryPower' | 'onBatteryPower'>
{
  onBatteryPower = false;

  isOnBatteryPower = (): boolean => this.onBatteryPower;

  setBattery(on: boolean): void {
    if (on === this.onBatteryPower) return;
    // Set before the event, so that a listener asking isOnBatteryPower() gets the new state.
    this.onBatteryPower = on;
    this.emit(on ? 'on-battery' : 'on-ac');
    changed();
  }
}

export const powerMonitor = new PowerMonitor().setMaxListeners(0);

const blockers = new Set<number>();
let lastBlocker = 0;

export const powerSaveBlocker = {
  start(type) {
    // Numbers grow from 1 and aren't reused, so stopping an old one can't end a later blocker.
    blockers.add(++lastBlocker);
    record('powerSaveBlocker.start', type);
    return lastBlocker;
  },
  stop(id) {
    record('powerSaveBlocker.stop', id);
    return blockers.delete(id);
  },
  isStarted: (id) => blockers.has(id),
} satisfies Electron.PowerSaveBlocker;
