import { type DeviceIdentification, type ManagedDevice } from '@shared/models';

/** A device that doesn't tell its variant counts as any. */
export const isOfModel = (model: DeviceIdentification, productId: number, variant: string): boolean =>
  model.pid === productId && (!variant || model.variantType === variant);

/** What the package prescribes for a model. */
export const findPrescription = (
  managedDevices: readonly ManagedDevice[],
  { productId, variant }: { productId: number; variant: string },
): ManagedDevice | undefined =>
  managedDevices.find((entry) =>
    [entry, ...entry.variantIdentifications].some((model) => isOfModel(model, productId, variant)),
  );
