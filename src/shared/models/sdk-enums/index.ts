/**
 * The numbers that the device SDK speaks. They pass unchanged between the SDK, the service process and the pages;
 * where several members share a number, its name is the last of them.
 */
export * from './camera';
export * from './device';
export * from './firmware';
export * from './media';
export * from './network';
export * from './remote-mmi';
export * from './results';
export * from './settings';
