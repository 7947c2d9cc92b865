import { models as cameras } from '../cameras/data';
import { firmwareImage } from '../cameras/src/firmware-image';
import { models as devices } from '../devices/data';
import type { Picture } from '../devices/src/pictures';
import { firmwareArchive } from './archives';
import type { FirmwarePackage } from './shelf';

/** What the cloud knows of a product, whoever connects it to the computer. */
export interface Product {
  readonly vendorId: number;
  readonly productId: number;
  readonly variant: string;
  readonly deviceName: string;
  readonly picture: Picture;
  /** It leaves the factory with this one. */
  readonly firmware: string;
  /** The ending of its firmware files. */
  readonly format: 'zip' | 'img';
  pack(firmware: FirmwarePackage): Buffer | Promise<Buffer>;
}

const entriesOf = <Model>(models: Record<string, Model>, describe: (model: Model) => Product) =>
  Object.entries(models).map(([name, model]) => [name, describe(model)] as const);

/** By the names of the data files. */
export const products: Readonly<Record<string, Product>> = Object.fromEntries([
  ...entriesOf(devices, ({ vendorID, productID, variant, deviceName, picture, parts }) => ({
    vendorId: vendorID,
    productId: productID,
    variant,
    deviceName,
    picture,
    firmware: parts.firmware.version,
    format: 'zip',
    pack: firmwareArchive,
  })),
  ...entriesOf(cameras, ({ vid, pid, name, picture, firmware }) => ({
    vendorId: vid,
    productId: pid,
    variant: '',
    deviceName: name,
    picture,
    firmware,
    format: 'img',
    pack: ({ version }) => firmwareImage(version),
  })),
]);
