/*
 * Plays a firmware update without touching a device: it reports rising progress on a clock that
 * can be passed in, then returns an exit code taken from an environment variable.
 */
import { type Clock, systemClock, wait } from '../../helpers/time';
import { type FirmwareUpdater } from './pallex-firmware-updater.service';
import { type UtilityService } from '../platform/utility.service';

const STEP_PERCENT = 10;
const STEP_MS = 500;

/** Pretends to update, for developers without the tool. "-mock:PFWU=28" among the switches has it end with code 28. */
export class PallexFirmwareUpdaterServiceMock implements FirmwareUpdater {
  constructor(
    private readonly utility: Pick<UtilityService, 'getEnvVariable'>,
    private readonly clock: Clock = systemClock,
  ) {}

  isFwuToolInstalledOnSystem(): boolean {
    return true;
  }

  async getFirmwareUpdaterVersion(): Promise<string> {
    return 'FWU-mock';
  }

  async updateFirmware(
    ...[, , , onProgress]: Parameters<FirmwareUpdater['updateFirmware']>
  ): Promise<number> {
    // Reports 0, 10, … 100, which is 11 calls, and waits after the last one too: 5.5 seconds in
    // all.
    for (let percent = 0; percent <= 100; percent += STEP_PERCENT) {
      onProgress(percent);
      await wait(STEP_MS, this.clock);
    }
    const switches = this.utility.getEnvVariable('MORVA_PALLEX_DEV_SWITCHES') ?? '';
    // Without a match, as when the variable is unset, the code is 0.
    return Number(/-mock:PFWU=(\d+)/.exec(switches)?.[1] ?? 0);
  }
}
