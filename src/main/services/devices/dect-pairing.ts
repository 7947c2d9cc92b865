/*
 * Leads a dongle and a headset through a fixed sequence: find both, fetch the key, hand it over,
 * start the headset, wait for a sign of the end, verify. The calls to the devices run through
 * `step`, which limits their time and swaps their errors for a text meant for the user. The first
 * failure ends the sequence, and nothing done before it is undone. No state is kept between two
 * pairings; what passes from one stage to the next are the device objects, the key and, at the
 * end, the serial number.
 */
import type { DeviceType } from '@ostrel/morva-sdk';
import { filter, type Observable } from 'rxjs';

import { inTimeOrFail } from '../../helpers/time';
import { type DeviceAdapter } from './device-adapter';
import { listen } from '../morva-plugin/device-listeners';
import { idOf, type ZorDevicesService } from '../zor-devices';
import { type Log } from './neighbours';

/**
 * Limits the wait for a sign only. With three steps and the verification at up to 20 s each, a
 * pairing can take nearly 3 × 20 + 30 + 20 = 110 s.
 */
const PAIRING_MS = 30_000;
/** The user can't leave the dialog meanwhile. */
const STEP_MS = 20_000;

/**
 * Pairs a DECT headset with a DECT dongle while both hang on the computer's cables: the dongle's key is handed to the
 * headset, and nobody has to press a button.
 */
export class DectPairing {
  constructor(
    private readonly zorDevices: Pick<ZorDevicesService, 'getDeviceType' | 'getDeviceTypeByEsn'>,
    private readonly attached: Observable<DeviceAdapter>,
    private readonly log: Log,
  ) {}

  /**
   * Resolves without a value; a rejection carries a text that can be shown as it is.
   */
  async pair(dongleId: string, headsetId: string): Promise<void> {
    const { dongle, headset } = this.find(dongleId, headsetId);
    this.note('Started', dongle.deviceName, headset.deviceName);

    // Both calls share one limit of 20 s and one error text.
    const key = await this.step('Device (dongle) does not support pairing', async () => {
      await dongle.triggerDECTPairingSecureAsync();
      this.note('DECT Secure Pairing started for Dongle');
      return dongle.getDECTPairingKeyAsync();
    });
    this.note('DECT Pairing Key received from Dongle');
    await this.step('Device (headset) does not support pairing', () => headset.setDECTPairingKeyAsync(key));
    this.note('DECT Pairing Key set to Headset');
    await this.step('Failed to perform secure headset pairing', () =>
      headset.triggerDECTPairingSecureAsync(),
    );
    this.note('DECT Secure Pairing started for headset');

    await this.listenForCabledPairingFinish(dongle);
    await this.verifyIfCabledPairingSucceeded(dongle.ESN);
  }

  private find(dongleId: string, headsetId: string): { dongle: DeviceType; headset: DeviceType } {
    const dongle = this.zorDevices.getDeviceType(dongleId);
    const headset = this.zorDevices.getDeviceType(headsetId);
    if (dongle && headset) return { dongle, headset };
    // With only the headset unknown this gives 'Headset', with both unknown 'Dongle and Headset'.
    const missing = [!dongle && 'Dongle', !headset && 'Headset'].filter(Boolean).join(' and ');
    this.note(`${missing} not found`);
    throw new Error(`Check ${missing} connection`);
  }

  /** The headset comes back through the dongle, or the dongle tells its battery; else the verification decides. */
  listenForCabledPairingFinish(dongle: DeviceType): Promise<void> {
    return new Promise((resolve, reject) => {
      // Whichever sign comes first stops the timer and both listeners, so the end is logged once.
      // It uses `timer` and `signs`, which are declared further down, and therefore must not run
      // before both are assigned.
      const finish = (by: string, failure?: Error) => {
        clearTimeout(timer);
        signs.unsubscribe();
        this.note(`Finished by ${by}`);
        if (failure) reject(failure);
        else resolve();
      };
      // A level of 0 is the dongle's way to report failure: 80 resolves, 0 rejects.
      const onBattery = (levelInPercent: number) =>
        finish(
          "'onBatteryStatusUpdate' event",
          levelInPercent === 0 ? new Error('Pairing failed, please try again') : undefined,
        );
      // Passes no failure: silence resolves, too.
      const timer = setTimeout(() => finish('30s timeout'), PAIRING_MS);
      const signs = listen(dongle, { onBatteryStatusUpdate: onBattery });
      // Added to `signs`, so that the one `unsubscribe` in `finish` ends this subscription as
      // well.
      signs.add(
        this.attached
          .pipe(filter(({ parentDeviceId }) => parentDeviceId === idOf(dongle)))
          .subscribe(() => finish('device attach event')),
      );
    });
  }

  /** The dongle may have restarted under another device number. */
  async verifyIfCabledPairingSucceeded(esn: string): Promise<void> {
    const dongle = this.zorDevices.getDeviceTypeByEsn(esn);
    if (!dongle) {
      this.log.warn('[Cabled pairing] No dongle with serial number', esn);
      throw new Error('Dongle was disconnected, pairing was not completed');
    }
    const headsets = await this.step(
      'Failed to verify pairing. If headset was not paired reattach the Dongle and try one more time',
      () => dongle.getConnectedHeadsetNamesAsync(true, { primary: true }),
      "[Cabled pairing] Can't get Connected Headset Name",
    );
    this.note('Connected Headset Name', headsets);
    // An answer that is undefined or has no `primary` passes; only this exact value counts as
    // failed.
    if (headsets?.primary === '') {
      this.log.warn('[Cabled pairing] Pairing failed');
      throw new Error('Pairing was not completed, please try again');
    }
  }

  /** What the device says goes to the log, the text to the user. */
  private async step<Answer>(text: string, work: () => Promise<Answer>, logAs = text): Promise<Answer> {
    try {
      // The `await` is needed: without it a rejection would leave the method past the `catch`, and
      // the user would see the device's own error.
      return await inTimeOrFail(STEP_MS, work(), `No answer within ${STEP_MS} ms`);
    } catch (error) {
      this.log.warn(logAs, error);
      throw new Error(text);
    }
  }

  private note(text: string, ...details: unknown[]): void {
    this.log.info(`[Cabled pairing] ${text}`, ...details);
  }
}
