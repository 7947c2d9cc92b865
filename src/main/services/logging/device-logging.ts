/** Keeps none of what devices tell of their use. */
export class DeviceLogging {
  log(): void {}
}
