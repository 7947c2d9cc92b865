/** What a page learns of a camera before it opens it. */
export interface CameraInfo {
  readonly id: string;
  readonly label: string;
}

// Why a page's connection to a camera ends.
export const isGone = 4004;
export const isTaken = 4009;
