import * as sdk from '@ostrel/morva-sdk';
import { beforeEach, expect, it, vi } from 'vitest';

import { MorvaSDKDeviceProvider } from './morva-sdk-device-provider';

vi.mock('@ostrel/morva-sdk', { spy: true });

const handlers = [vi.fn(), vi.fn(), vi.fn()] as const;
const configuration = { manifestEndpoint: 'https://manifests.example', firmwareEndpoint: undefined };
const logging = { warn: vi.fn() };
const provide = (initialize: () => Promise<unknown>) =>
  new MorvaSDKDeviceProvider({ initialize, morvaConfiguration: configuration }, logging);

beforeEach(() => void vi.clearAllMocks());

it('starts the device SDK with the addresses of the package configuration', async () => {
  const provider = provide(async () => undefined);
  let isReady = false;
  void provider.getProviderReady().then(() => (isReady = true));
  expect(() => provider.getVersion()).toThrow('Can not call getVersion until SDK provider is initialized');
  expect(isReady).toBe(false);
  await provider.initialize(...handlers);
  await provider.getProviderReady();
  await expect(provider.getVersion()).resolves.toMatch(/^\d+\./);
  const endpoints = { baseUrl_capabilities: 'https://manifests.example', baseUrl_fw: '' };
  expect(vi.mocked(sdk.createMorvaApplication).mock.lastCall![1]).toEqual({
    blockAllNetworkAccess: true,
    ...endpoints,
  });
  expect(logging.warn).not.toHaveBeenCalled();
  await provider.dispose();
});

it('starts it without addresses when there is no configuration', async () => {
  const provider = provide(() => Promise.reject(new Error('offline')));
  await provider.initialize(...handlers);
  expect(vi.mocked(sdk.createMorvaApplication).mock.lastCall![1]).toMatchObject({ baseUrl_capabilities: '' });
  expect(logging.warn).toHaveBeenCalledOnce();
  await provider.dispose();
});

it('releases those who wait for an SDK that fails to start', async () => {
  vi.mocked(sdk.createMorvaApplication).mockRejectedValueOnce(new Error('no library'));
  const provider = provide(async () => undefined);
  const waiting = provider.getProviderReady();
  await expect(provider.initialize(...handlers)).rejects.toThrow('no library');
  await waiting;
  expect(() => provider.getVersion()).toThrow('until SDK provider is initialized');
  await expect(provider.dispose()).rejects.toThrow();
});
