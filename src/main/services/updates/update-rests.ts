import { type DeviceFirmware, type FirmwareVersionBundle } from '@shared/models';
import { type Clock } from '../../helpers/time';
import { type StorageService } from '../settings/storage.service';
import { type UpdateEnd } from './firmware-update';

const HOUR = 3_600_000;

/** More than any computer will see. */
const FOR_GOOD = 1_000_000;

/**
 * For how many hours an update's end keeps the same version from coming by itself. Ends with several entries count: the
 * first entry is for the first of them, and so on.
 */
const rests: Record<UpdateEnd, readonly number[]> = {
  /** A device that tells another version all the same would do so each time. */
  installed: [FOR_GOOD],
  /** The device was away for minutes, or its firmware was fetched, in vain. */
  failed: [1, 4, 8, 16, 24],
  /** The version is there once the device was unplugged, or put into its case. Maybe its user has missed that. */
  'waits for the user': [0, FOR_GOOD],
  /** It was called off, or nobody has sent any firmware. */
  'not begun': [1],
  /** It stays planned. */
  'put off': [0],
};

/** Regular checks, which plan the next update, are an hour apart. */
const TOLERANCE_HOURS = 0.5;

interface Rest {
  readonly version: Pick<FirmwareVersionBundle, 'self' | 'child'>;
  readonly reason: UpdateEnd;
  /** How many ends have counted. */
  readonly count: number;
  readonly until: number;
}

type Target = Pick<DeviceFirmware, 'serialNumber' | 'currentFirmVer' | 'requiredFirmVer'>;

/** Which devices are left alone with a version because of their last update. Outlives the program. */
export class UpdateRests {
  constructor(
    private readonly storage: Pick<StorageService, 'getItem' | 'keepItems' | 'deleteIfExists'>,
    private readonly clock: Clock,
  ) {}

  /** How the last update has ended, if the device is to be left alone for it. */
  reasonFor(device: Target): UpdateEnd | undefined {
    const rest = this.find(device);
    return rest && this.clock.now() < rest.until ? rest.reason : undefined;
  }

  /** Answers for how many hours. */
  begin(device: Target, reason: UpdateEnd): number {
    const { serialNumber, requiredFirmVer } = device;
    const last = this.find(device);
    const count = (last?.count ?? 0) + (rests[reason].length > 1 ? 1 : 0);
    const hours = rests[reason][count - 1] ?? rests[reason].at(-1)!;
    if (!requiredFirmVer) return hours;
    const { self, child } = requiredFirmVer;
    const until = Math.max(last?.until ?? 0, this.clock.now() + (hours - TOLERANCE_HOURS) * HOUR);
    const rest: Rest = { version: { self, child }, reason, count, until };
    this.storage.keepItems([[keyOf(serialNumber), rest]]);
    return hours;
  }

  /** For a device that tells what it should. A base without its headset doesn't. */
  endIfUpToDate({ serialNumber, currentFirmVer: current, requiredFirmVer: required }: Target): void {
    if (current?.self === required?.self && current?.child === required?.child)
      this.storage.deleteIfExists(keyOf(serialNumber));
  }

  /** Another version is another matter, be it that of the headset behind a base. */
  private find({ serialNumber, currentFirmVer, requiredFirmVer }: Target): Rest | undefined {
    const rest = this.storage.getItem<Partial<Rest>>(keyOf(serialNumber));
    const isForHeadset = requiredFirmVer?.child !== currentFirmVer?.child;
    const isSame =
      rest?.version?.self === requiredFirmVer?.self &&
      (!isForHeadset || rest?.version?.child === requiredFirmVer?.child);
    return isSame ? (rest as Rest) : undefined;
  }
}

const keyOf = (serialNumber: string): string => `updaterests.${serialNumber}`;
