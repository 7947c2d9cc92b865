/** A stored room boundary of a camera; the one that stands for "none" has an empty name and nothing else. */
export interface RoomBoundaryTemplate {
  id?: string;
  name: string;
  /** ISO 8601, in universal time. */
  templateCreationDate?: string;
  /** In centimetres, like `depth`. */
  width?: number;
  depth?: number;
}

/** Characters for the name, centimetres for the rest; both ends are allowed. */
export const RoomBoundaryLimitsDefined = {
  name: { min: 0, max: 30 },
  width: { min: 90, max: 600 },
  depth: { min: 90, max: 600 },
} as const;
