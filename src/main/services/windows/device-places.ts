import { type DeviceAdapter } from '../devices/device-adapter';

type Listed = Pick<DeviceAdapter, 'deviceId' | 'serialNumber' | 'isInFirmwareUpdateMode'>;
type Placed = Listed & { readonly place: number };

/** The order in which windows list devices. One that is away for its update finds its place again. */
export class DevicePlaces {
  private readonly listed = new Map<string, Placed>();
  private away: readonly Placed[] = [];
  private newest = 0;

  of(device: Listed): number {
    const { deviceId, serialNumber, isInFirmwareUpdateMode } = device;
    const known = this.listed.get(deviceId) ?? this.away.findLast(isBefore(device));
    const place = known?.place ?? ++this.newest;
    this.listed.set(deviceId, { deviceId, serialNumber, isInFirmwareUpdateMode, place });
    if (!isInFirmwareUpdateMode) this.away = this.away.filter((one) => one.place !== place);
    return place;
  }

  leave(deviceId: string, isForUpdate: boolean): void {
    const gone = this.listed.get(deviceId);
    this.listed.delete(deviceId);
    if (gone && isForUpdate) this.away = [...this.away, gone];
  }
}

/** In update mode a device doesn't tell its number: it is the one that has just left. */
const isBefore =
  ({ serialNumber, isInFirmwareUpdateMode }: Listed) =>
  (one: Listed): boolean =>
    isInFirmwareUpdateMode || one.serialNumber === serialNumber;
