import { type AppBridge } from '@shared/contract';

/** The window bridge. Looked up at every use: tests and the page of all controls put their own in place. */
export const appBridge = (): AppBridge => (globalThis as unknown as { appBridge: AppBridge }).appBridge;
