import { type IPv4Status, type WlanCredentials, type WlanNetwork, enumWLANProtocol } from '@shared/models';

import { textOf } from '../../helpers/failures';
import { type LoggingService } from '../logging/logging.service';
import { type NetworkService } from './network.service';
import { type AttachedDevices, notFound, SOURCE } from './attached-devices';
import { answer, ask, operationsOf, rethrow, tell } from './device-calls';

/** How long a device may take to join a wireless network, in milliseconds. */
export const CONNECTION_TIMEOUT = 30_000;

const noAddress = { octet1: 0, octet2: 0, octet3: 0, octet4: 0 };

const disconnected: IPv4Status = {
  interfaceEnabled: false,
  DHCPEnabled: false,
  connectionStatus: false,
  IP: noAddress,
  subnetMask: noAddress,
};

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
    getEthernetIPv4StatusAsync: ask('getEthernetIPv4StatusAsync', answer(disconnected)),
    getWLANIPv4StatusAsync: ask('getWLANIPv4StatusAsync', answer(disconnected)),
    getConnectedWlanConfig: ask('getConnectedWLANConfigurationAsync', answer(null)),
    getCertificateSigningRequest: ask('getCertificateSigningRequestAsync', answer('')),
    startWLANScanAsync: tell('startWLANScanAsync', answer(undefined), { notFound: notFound.long }),
  });

  return {
    ...device,
    async getConnectedWlanConfig(id: string) {
      const network = await device.getConnectedWlanConfig(id);
      return network && networks.addSecurityStatusToWLANNetwork(network);
    },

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
