import { powerMonitor } from 'electron';
import { BehaviorSubject } from 'rxjs';

/** Both streams begin with false and turn true at the first event; each further event repeats the true. */
export class PowerMonitorService {
  readonly computerWakeUp$ = new BehaviorSubject(false);
  readonly computerSleep$ = new BehaviorSubject(false);

  constructor() {
    powerMonitor.on('resume', () => this.computerWakeUp$.next(true));
    powerMonitor.on('suspend', () => this.computerSleep$.next(true));
  }

  isComputerOnBatteryPower(): boolean {
    return powerMonitor.isOnBatteryPower();
  }
}
