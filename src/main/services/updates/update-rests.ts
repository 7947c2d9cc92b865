import { type DeviceFirmware, type FirmwareVersionBundle } from '@shared/models';
import { type Clock } from '../../helpers/time';
import { type StorageService } from '../settings/storage.service';
import { type UpdateEnd } from './firmware-update';

const HOUR = 3_600_000;

/** More than any computer will see. */
const FOR_GOOD = 1_000_000;

interface Rest {
  /** After the first such end, the second, and so on; the last entry is for all that follow. */
  readonly hours: readonly number[];
  /** What the log says of it. */
  readonly reason: string;
}

/** What an update's end means for the next one to the same version: how long that doesn't come by itself. */
const rests: Record<Exclude<UpdateEnd, 'put off'>, Rest> = {
  // It would do so each time.
  installed: { hours: [FOR_GOOD], reason: 'it has got this version, and tells another one' },
  // The device was away for minutes, or its firmware was fetched, in vain.
  failed: { hours: [1, 4, 8, 16, 24], reason: 'its last update has failed' },
  // The version is there once the device was unplugged, or put into its case. Maybe its user has missed that.
  'waits for the user': { hours: [0, FOR_GOOD], reason: 'nobody has completed its last updates' },
  // It was called off, or nobody has sent any firmware.
  'not begun': { hours: [1], reason: 'its last update came to nothing' },
};

type End = keyof typeof rests;

/** Regular checks, which plan the next update, are an hour apart. */
const TOLERANCE_HOURS = 0.5;

interface StoredRest {
  readonly version: Pick<FirmwareVersionBundle, 'self' | 'child'>;
  readonly end: End;
  readonly counts: Partial<Record<End, number>>;
  readonly until: number;
}

type Target = Pick<
  DeviceFirmware,
  'serialNumber' | 'currentFirmVer' | 'requiredFirmVer' | 'isUpdateRequired'
>;

/** Which devices are left alone with a version because of their last update. Outlives the program. */
export class UpdateRests {
  constructor(
    private readonly storage: Pick<StorageService, 'getItem' | 'keepItems' | 'deleteIfExists'>,
    private readonly clock: Clock,
  ) {}

  /** Why the device is left alone; nothing when it isn't. */
  reasonFor(device: Target): string | undefined {
    const rest = this.find(device);
    return rest && this.clock.now() < rest.until ? rests[rest.end].reason : undefined;
  }

  /** Answers for how many hours. */
  begin(device: Target, end: End): number {
    const { serialNumber, requiredFirmVer, isUpdateRequired } = device;
    const last = this.find(device);
    const before = last?.counts[end] ?? 0;
    const entries = rests[end].hours;
    const hours = entries[before] ?? entries.at(-1)!;
    // A device that couldn't be looked up seems to need nothing, and may be resting from its new version.
    if (!requiredFirmVer || !isUpdateRequired) return hours;
    const { self, child } = requiredFirmVer;
    const until = this.clock.now() + (hours - TOLERANCE_HOURS) * HOUR;
    const longest = last && last.until > until ? last : { end, until };
    const rest: StoredRest = {
      ...longest,
      version: { self, child },
      counts: { ...last?.counts, [end]: before + 1 },
    };
    this.storage.keepItems([[keyOf(serialNumber), rest]]);
    return hours;
  }

  /** For a device that tells the version by now. A base without its headset doesn't tell all of it. */
  endIfArrived({ serialNumber, currentFirmVer: current }: Target): void {
    const version = this.read(serialNumber)?.version;
    if (version && version.self === current?.self && version.child === current.child)
      this.storage.deleteIfExists(keyOf(serialNumber));
  }

  /** Another version is another matter, be it that of the headset behind a base. */
  private find({ serialNumber, currentFirmVer, requiredFirmVer }: Target): StoredRest | undefined {
    const rest = this.read(serialNumber);
    const isForHeadset = requiredFirmVer?.child !== currentFirmVer?.child;
    const isSame =
      rest?.version.self === requiredFirmVer?.self &&
      (!isForHeadset || rest?.version.child === requiredFirmVer?.child);
    return isSame ? rest : undefined;
  }

  private read(serialNumber: string): StoredRest | undefined {
    const stored = this.storage.getItem<StoredRest>(keyOf(serialNumber));
    return stored?.version && stored.counts && stored; // the serial number may be the beginning of another one
  }
}

const keyOf = (serialNumber: string): string => `updaterests.${serialNumber}`;
