import { firmwareArchive } from '../../simulator/cloud/archives';
import { FirmwareShelf } from '../../simulator/cloud/shelf';

export { startProgram, type ToldProgram } from '../../simulator/devices/src/testing';
export { hold, letGo, order } from '../../simulator/firmware-updater/orders';

/** The package that the cloud has for a device, by the name of the device's data file. */
export const newestFirmware = (name: string): Promise<Buffer> =>
  firmwareArchive(new FirmwareShelf().packagesOf(name)[0]);
