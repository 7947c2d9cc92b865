import { PICTURES } from '@shared/contract/addresses';

/** The address of a picture that lies on this computer. */
export const pictureAddress = (path: string): string => `${PICTURES}/${encodeURIComponent(path)}`;
