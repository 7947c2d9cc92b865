import { type SerializedDevice } from '@shared/models';

/** The base has two USB ports; at the one for the second computer it is of no use here. */
export const isConnectedViaWrongPort = ({ productId, variant }: SerializedDevice): boolean =>
  productId === 4372 && (variant === '01-FF' || variant === 'FF-FF');

/** For what is read of a device: none while it restarts, so that it is read anew afterwards. */
export const reachableId = ({ deviceId, isRestarting }: SerializedDevice): string | undefined =>
  isRestarting ? undefined : deviceId;
