import { type SerializedDevice } from '@shared/models';

/** The base has two USB ports; at the one for the second computer it is of no use here. */
export const isConnectedViaWrongPort = ({ productId, variant }: SerializedDevice): boolean =>
  productId === 4372 && (variant === '01-FF' || variant === 'FF-FF');
