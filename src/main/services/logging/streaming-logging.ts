/** Keeps none of what cameras tell of their use. */
export class StreamingLogging {}
