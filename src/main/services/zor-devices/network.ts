import type { DeviceType } from '@ostrel/morva-sdk';
import {
  type CertificateInfo,
  type enumCertificateSigningRequestType,
  type IPv4Status,
  type NetworkAuthCredentials,
  type WlanCredentials,
  type WlanNetwork,
  enumCertificateType,
  enumDeviceFeature,
  enumNetworkAuthMode,
  enumNetworkInterface,
  enumWLANProtocol,
} from '@shared/models';

import { textOf } from '../../helpers/failures';
import { type LoggingService } from '../logging/logging.service';
import { type NetworkService } from '../network.service';
import { type AttachedDevices, notFound, SOURCE } from './attached-devices';
import { answer, ask, operationsOf, rethrow, tell } from './device-calls';
import { type IdentityOperations } from './identity';

/** How long a device may take to join a wireless network, in milliseconds. */
export const CONNECTION_TIMEOUT = 30_000;

const noAddress = { octet1: 0, octet2: 0, octet3: 0, octet4: 0 };

const unknownIPv4Status = (): IPv4Status => ({
  interfaceEnabled: false,
  DHCPEnabled: false,
  connectionStatus: false,
  IP: { ...noAddress },
  subnetMask: { ...noAddress },
});

/** Bringing a device onto the network. What comes of it, the device tells later by its events. */
export function networkOperations(
  devices: AttachedDevices,
  logging: Pick<LoggingService, 'error'>,
  { isFeatureSupported }: Pick<IdentityOperations, 'isFeatureSupported'>,
  networks: Pick<NetworkService, 'addSecurityStatusToWLANNetwork' | 'convertWLANType'>,
) {
  const device = operationsOf(devices, {
    getMACAddressAsync: ask('getMACAddressAsync', rethrow),
    getNetworkAuthenticationModeAsync: ask('getNetworkAuthenticationModeAsync', rethrow),
    startWLANScanAsync: tell('startWLANScanAsync', answer(undefined), { notFound: notFound.long }),
    installCertificateAsync: tell('installCertificateAsync', rethrow, { notFound: notFound.long }),
  });

  /** One line, made of what helps to tell the devices and networks of a meeting room apart. */
  const logFailure = (text: string, ...details: unknown[]): void =>
    logging.error(`${text}${details.map(textOf).join(' | ')}`);

  /** The state of the interfaces always has an answer. */
  const ipv4Status =
    (method: 'getEthernetIPv4StatusAsync' | 'getWLANIPv4StatusAsync') =>
    async (id: string): Promise<IPv4Status> => {
      const target = devices.find(id);
      if (!target) {
        logging.error(`${notFound.short}${id}`);
        return unknownIPv4Status();
      }
      try {
        return await target[method]();
      } catch (error) {
        devices.logError(method, target, error);
        return unknownIPv4Status();
      }
    };

  /** An empty certificate takes the place of the one that the device holds. */
  async function clearCertificate(id: string, type: enumCertificateType, what: string): Promise<void> {
    try {
      await device.installCertificateAsync(id, type, '');
    } catch (error) {
      logFailure(`${SOURCE}, installCertificateAsync while resetting ${what}: `, id, error);
    }
  }

  async function resetRootCert(id: string): Promise<void> {
    if (await isFeatureSupported(id, enumDeviceFeature.EthernetAuthenticationCertificate))
      await clearCertificate(id, enumCertificateType.IEEE8021X_SERVER_CA, 'root cert');
  }

  async function setNetworkAuthenticationIdentity(
    id: string,
    identity: NetworkAuthCredentials,
  ): Promise<void> {
    const target = devices.get(id, notFound.long);
    const { connectionType, networkAuthMode, userName, password } = identity;
    const steps = {
      setNetworkAuthenticationModeAsync: () =>
        target.setNetworkAuthenticationModeAsync(connectionType, networkAuthMode),
      setNetworkAuthenticationIdentityAsync: () =>
        target.setNetworkAuthenticationIdentityAsync(connectionType, userName, password),
    };
    for (const [name, step] of Object.entries(steps)) {
      try {
        await step();
      } catch (error) {
        logFailure(`${name}: `, target.deviceID, target.deviceName, error);
        throw error;
      }
    }
  }

  async function installCertificates(target: DeviceType, id: string, certificates: CertificateInfo[]) {
    for (const { certificateType, certificate } of certificates) {
      try {
        await device.installCertificateAsync(id, certificateType, certificate);
      } catch (error) {
        const { deviceID, deviceName } = target;
        logFailure(`${SOURCE}, installCertificateAsync: `, deviceID, deviceName, certificateType, error);
        throw error;
      }
    }
  }

  async function switchInterface(
    target: DeviceType,
    which: enumNetworkInterface,
    on: boolean,
  ): Promise<void> {
    try {
      if (which === enumNetworkInterface.ETHERNET) await target.enableEthernetAsync(on);
      if (which === enumNetworkInterface.WLAN) await target.enableWLANAsync(on);
    } catch (error) {
      logFailure(`Error while ${on ? 'enabling' : 'disabling'} network to authenticate: `, error);
    }
  }

  return {
    ...device,
    resetRootCert,
    setNetworkAuthenticationIdentity,
    resetProxyRootCert: (id: string): Promise<void> =>
      clearCertificate(id, enumCertificateType.PROXY_SERVER_CA, 'proxy root cert'),

    getEthernetIPv4StatusAsync: ipv4Status('getEthernetIPv4StatusAsync'),
    getWLANIPv4StatusAsync: ipv4Status('getWLANIPv4StatusAsync'),

    async getConnectedWlanConfig(id: string) {
      const target = devices.find(id);
      if (!target) {
        logging.error(`${notFound.long}${id}`);
        return null;
      }
      try {
        return networks.addSecurityStatusToWLANNetwork(await target.getConnectedWLANConfigurationAsync());
      } catch (error) {
        devices.logError('getConnectedWlanConfig', target, error);
        return null;
      }
    },

    async getCertificateSigningRequest(id: string, type: enumCertificateSigningRequestType): Promise<string> {
      const target = devices.find(id);
      if (!target) {
        logging.error(`${notFound.long}${id}`);
        return '';
      }
      try {
        return await target.getCertificateSigningRequestAsync(type);
      } catch (error) {
        logFailure('getCertificateSigningRequestAsync: ', target.deviceID, target.deviceName, error);
        return '';
      }
    },

    async connectWLANInterfaceAsync(id: string, network: WlanCredentials): Promise<void> {
      const target = devices.get(id, notFound.long);
      const { SSID, wlanProtocol, fastTransition, password } = network;
      try {
        await target.connectWLANInterfaceAsync(
          SSID,
          wlanProtocol,
          fastTransition,
          password,
          CONNECTION_TIMEOUT,
        );
      } catch (error) {
        const { deviceID, deviceName } = target;
        logFailure(`${SOURCE}, connectWLANInterfaceAsync: `, deviceID, deviceName, SSID, wlanProtocol, error);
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
        const { deviceID, deviceName } = target;
        logFailure(
          `${SOURCE}, connectWLANToNetworkFromScanAsync: `,
          deviceID,
          deviceName,
          network.SSID,
          error,
        );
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

    async setUpCertificateAuthentication(
      id: string,
      certificates: CertificateInfo[],
      identity: NetworkAuthCredentials,
    ): Promise<void> {
      const target = devices.get(id, notFound.long);
      // Firmware without this feature loses its connection for good when its interface is switched off and on.
      if (!(await isFeatureSupported(id, enumDeviceFeature.EthernetAuthenticationMSCHAPv2))) return;
      const { connectionType, networkAuthMode } = identity;
      const bringsServerCA = certificates.some(
        ({ certificateType }) => certificateType === enumCertificateType.IEEE8021X_SERVER_CA,
      );

      await switchInterface(target, connectionType, false);
      try {
        if (!bringsServerCA) await resetRootCert(id);
        if (networkAuthMode !== enumNetworkAuthMode.NONE) await installCertificates(target, id, certificates);
        await identify(target, id, identity);
      } finally {
        // Also after a failure: a device that nobody can reach can't be set up again.
        await switchInterface(target, connectionType, true);
      }
    },
  };

  async function identify(target: DeviceType, id: string, identity: NetworkAuthCredentials): Promise<void> {
    try {
      await setNetworkAuthenticationIdentity(id, identity);
    } catch (error) {
      const { connectionType, networkAuthMode } = identity;
      const { deviceID, deviceName } = target;
      const details = [deviceID, deviceName, connectionType, networkAuthMode, error];
      logFailure(`${SOURCE}, setNetworkAuthenticationIdentity: `, ...details);
      throw error;
    }
  }
}

export type NetworkOperations = ReturnType<typeof networkOperations>;
