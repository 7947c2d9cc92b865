import { type ConnectedDevices } from '@shared/models';
import * as v from 'valibot';
import { type DeviceAdapter } from '../devices/device-adapter';

/** What is stored of the products that people have been or will be asked about. */
export interface NpsDevices {
  readonly connectedDevices: ConnectedDevices[];
}

type Product = Pick<ConnectedDevices, 'pid' | 'variant' | 'vid'>;

export const storedProduct = v.object({ pid: v.number() });

export const productOf = ({ productId, variant, vendorId }: DeviceAdapter): Product => ({
  pid: productId,
  variant,
  vid: vendorId,
});

const isOf =
  ({ pid, variant, vid }: Product) =>
  (entry: Product): boolean =>
    entry.pid === pid && entry.variant === variant && entry.vid === vid;

export const findProduct = (
  { connectedDevices }: NpsDevices,
  product: Product,
): ConnectedDevices | undefined => connectedDevices.find(isOf(product));

/** The list with a changed entry, or with a new one for a product that has none. */
export function withProduct(
  { connectedDevices }: NpsDevices,
  product: Product,
  change: Partial<ConnectedDevices>,
): NpsDevices {
  const isIt = isOf(product);
  if (connectedDevices.some(isIt))
    return {
      connectedDevices: connectedDevices.map((entry) => (isIt(entry) ? { ...entry, ...change } : entry)),
    };
  const added: ConnectedDevices = {
    ...product,
    first_Time_Seen: null,
    has_Been_Rated: false,
    first_shown_notification: null,
    second_shown_notification: null,
    ...change,
  };
  return { connectedDevices: [...connectedDevices, added] };
}
