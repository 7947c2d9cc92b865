/*
 * Simulates how a device is enrolled in remote management. The on/off switch lives among the
 * device's settings, while the address and the last failure live in its management part. An
 * attempt to connect waits, looks for a reason to fail, raises an event with the outcome and only
 * then stores the new address or refuses.
 */
import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import { deviceSettingGuids, enumAPIReturnCode, type enumProxyType } from '../vocabulary';
import { isOnline, isSwitchedOn, switchInterface } from './network';

const CONNECT_MS = 2000;

/** The device's side of the remote-management service. */
export interface Management {
  url: string;
  /** Why the last attempt to reach the service failed. */
  message?: string;
  /** Managed by the other service, whose settings win. */
  isManagedInMorvaPlus?: boolean;
}

export interface ProxySettings {
  type: enumProxyType;
  url: string;
  port: number;
  username?: string;
  password?: string;
  proxyrootcertcode?: string;
}

export const managementCalls = {
  isRemoteManagementEnabledAsync: (device: SimulatedDevice) =>
    Boolean(device.part('management') && device.setting(deviceSettingGuids.ONDRIX_MANAGEMENT)),

  /** A device without a network tries its Ethernet. */
  enableRemoteManagementAsync: (device: SimulatedDevice, enable: boolean, _timeout: number): void => {
    device.part('management');
    // Kept as 1 or 0, like other setting values, and turned back into a boolean by the reader
    // above.
    device.state.values[deviceSettingGuids.ONDRIX_MANAGEMENT] = Number(enable);
    // One interface that is switched on is enough, even if it has no connection. Switching
    // management off leaves the network alone.
    const hasNetwork = isSwitchedOn(device, 'ethernet') || isSwitchedOn(device, 'wlan');
    if (enable && !hasNetwork) switchInterface(device, 'ethernet', true);
  },

  getOndrixUrlAsync: (device: SimulatedDevice) => device.part('management').url,
  setOndrixUrlAsync: (device: SimulatedDevice, url: string, _timeout: number): void => {
    if (url && !isAddress(url)) throw new Refusal(enumAPIReturnCode.Return_ParameterFail);
    device.part('management').url = url;
  },

  /** Hosts below ".invalid" and 192.0.2.1 exist nowhere, so these are the ones that a test can't reach. */
  configureOndrixManagementAsync: async (
    device: SimulatedDevice,
    url: string,
    proxy: ProxySettings | null | undefined,
    _timeout: number,
  ): Promise<void> => {
    const management = device.part('management');
    await device.clock.wait(CONNECT_MS);
    // Judged after the wait, so a cable pulled meanwhile counts. Success overwrites the message of
    // an earlier failure with undefined.
    management.message = reasonForFailure(device, url, proxy);
    const isConnected = !management.message;
    device.raise('onondrixConnectionStatusEvent', isConnected);
    // Thrown after the event, so listeners hear of failures too, and before the lines below, so a
    // failed attempt keeps the former address and switch.
    if (!isConnected) throw new Refusal(enumAPIReturnCode.NetworkRequest_Fail);
    management.url = url;
    device.state.values[deviceSettingGuids.ONDRIX_MANAGEMENT] = 1;
  },

  getOndrixManagementNetworkStatusAsync: (device: SimulatedDevice) => ({
    message: device.part('management').message ?? '',
  }),

  isRemoteMorvaPlusManagementEnabledAsync: (device: SimulatedDevice) =>
    device.part('management').isManagedInMorvaPlus ?? false,
};

/**
 * The first obstacle on the way out wins: network, then proxy, then the service itself.
 */
function reasonForFailure(
  device: SimulatedDevice,
  url: string,
  proxy?: ProxySettings | null,
): string | undefined {
  if (!isOnline(device)) return 'The device has no network connection';
  if (proxy && isUnreachable(proxy.url)) return `The proxy server ${proxy.url} can't be reached`;
  if (!isAddress(url) || isUnreachable(url)) return `${url} can't be reached`;
  return undefined;
}

/**
 * The scheme is optional and a port or path may follow: 'room.example:8443/x' passes, 'a b'
 * doesn't.
 */
const isAddress = (text: string) => /^(https?:\/\/)?[\w.-]+(:\d+)?(\/|$)/.test(text);
const isUnreachable = (address: string) => /\.invalid\b|\b192\.0\.2\.1\b/.test(address) || !address;
