import type { DeviceType } from '@ostrel/morva-sdk';
import {
  type enumCertificateSigningRequestType,
  type IPv4Status,
  type WlanCredentials,
  type WlanNetwork,
  enumWLANProtocol,
} from '@shared/models';

import { textOf } from '../../helpers/failures';
import { type LoggingService } from '../logging/logging.service';
import { type NetworkService } from './network.service';
import { type AttachedDevices, notFound, SOURCE } from './attached-devices';
import { answer, ask, operationsOf, rethrow, tell } from './device-calls';

/** How long a device may take to join a wireless network, in milliseconds. */
export const CONNECTION_TIMEOUT = 30_000;

const noAddress = { octet1: 0, octet2: 0, octet3: 0, octet4: 0 };

const defaultIPv4Status = (): IPv4Status => ({
  interfaceEnabled: false,
  DHCPEnabled: false,
  connectionStatus: false,
  IP: { ...noAddress },
  subnetMask: { ...noAddress },
});

/** One line, made of what helps to tell the devices and networks of a building apart. */
export const lineOf = (text: string, ...details: unknown[]): string =>
  `${text}: ${details.map(textOf).join(' | ')}`;

/** The interfaces of a device and the wireless network it joins. What comes of it, the device tells by its events. */
export function networkOperations(
  devices: AttachedDevices,
  logging: Pick<LoggingService, 'error'>,
  networks: Pick<NetworkService, 'addSecurityStatusToWLANNetwork' | 'convertWLANType'>,
) {
  const device = operationsOf(devices, {
    getMACAddressAsync: ask('getMACAddressAsync', rethrow),
    startWLANScanAsync: tell('startWLANScanAsync', answer(undefined), { notFound: notFound.long }),
  });

  /** For questions that always have an answer: a device that is gone counts as one that refuses. */
  const answering =
    <Args extends unknown[], Value>(
      read: (target: DeviceType, ...args: Args) => Promise<Value>,
      instead: () => Value,
      log: (target: DeviceType, error: unknown) => void,
      missing: string = notFound.long,
    ) =>
    async (id: string, ...args: Args): Promise<Value> => {
      const target = devices.find(id);
      if (!target) {
        logging.error(`${missing}${id}`);
        return instead();
      }
      try {
        return await read(target, ...args);
      } catch (error) {
        log(target, error);
        return instead();
      }
    };

  const ipv4Status = (method: 'getEthernetIPv4StatusAsync' | 'getWLANIPv4StatusAsync') =>
    answering(
      (target): Promise<IPv4Status> => target[method](),
      defaultIPv4Status,
      (target, error) => devices.logError(method, target, error),
      notFound.short,
    );

  return {
    ...device,
    getEthernetIPv4StatusAsync: ipv4Status('getEthernetIPv4StatusAsync'),
    getWLANIPv4StatusAsync: ipv4Status('getWLANIPv4StatusAsync'),

    getConnectedWlanConfig: answering(
      async (target) =>
        networks.addSecurityStatusToWLANNetwork(await target.getConnectedWLANConfigurationAsync()),
      () => null,
      (target, error) => devices.logError('getConnectedWlanConfig', target, error),
    ),

    getCertificateSigningRequest: answering(
      (target, type: enumCertificateSigningRequestType) => target.getCertificateSigningRequestAsync(type),
      () => '',
      ({ deviceID, deviceName }, error) =>
        logging.error(lineOf('getCertificateSigningRequestAsync', deviceID, deviceName, error)),
    ),

    async connectWLANInterfaceAsync(id: string, network: WlanCredentials): Promise<void> {
      const target = devices.get(id, notFound.long);
      const { SSID, wlanProtocol, fastTransition, password } = network;
      const credentials = [SSID, wlanProtocol, fastTransition, password] as const;
      try {
        await target.connectWLANInterfaceAsync(...credentials, CONNECTION_TIMEOUT);
      } catch (error) {
        const operation = `${SOURCE}, connectWLANInterfaceAsync`;
        logging.error(lineOf(operation, target.deviceID, target.deviceName, SSID, wlanProtocol, error));
        throw error;
      }
    },

    async connectWLANToNetworkFromScanAsync(
      id: string,
      network: WlanNetwork,
      password: string,
    ): Promise<void> {
      const target = devices.get(id, notFound.long);
      try {
        const scanned = networks.convertWLANType(network);
        await target.connectWLANToNetworkFromScanAsync(scanned, password, CONNECTION_TIMEOUT);
      } catch (error) {
        const operation = `${SOURCE}, connectWLANToNetworkFromScanAsync`;
        logging.error(lineOf(operation, target.deviceID, target.deviceName, network.SSID, error));
        throw error;
      }
    },

    /** Connecting to no network makes the device forget the one it had. */
    async resetWLANInterfaceAsync(id: string) {
      const target = devices.get(id, notFound.long);
      try {
        return await target.connectWLANInterfaceAsync('', enumWLANProtocol.UNSUPPORTED, false, '');
      } catch (error) {
        devices.logError('reset connectWLANInterfaceAsync', target, error);
        throw error;
      }
    },
  };
}
