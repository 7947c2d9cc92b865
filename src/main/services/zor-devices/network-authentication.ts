import {
  type CertificateInfo,
  type NetworkAuthCredentials,
  enumCertificateType,
  enumDeviceFeature,
  enumNetworkAuthMode,
} from '@shared/models';

import { type LoggingService } from '../logging/logging.service';
import { type AttachedDevices, notFound, SOURCE } from './attached-devices';
import { ask, operationsOf, rethrow, tell } from './device-calls';
import { type IdentityOperations } from './identity';
import { lineOf } from './network';

/** What a device shows to networks that don't let everybody in: its certificates and its login for 802.1X. */
export function networkAuthenticationOperations(
  devices: AttachedDevices,
  logging: Pick<LoggingService, 'error'>,
  { isFeatureSupported }: Pick<IdentityOperations, 'isFeatureSupported'>,
) {
  const device = operationsOf(devices, {
    getNetworkAuthenticationModeAsync: ask('getNetworkAuthenticationModeAsync', rethrow),
    enableEthernetAsync: tell('enableEthernetAsync'),
    enableWLANAsync: tell('enableWLANAsync'),
    installCertificateAsync: tell('installCertificateAsync', rethrow, { notFound: notFound.long }),
  });

  /** Logs a failure with what it was about before it goes on its way. */
  async function explained(step: Promise<unknown>, text: string, ...details: unknown[]): Promise<void> {
    try {
      await step;
    } catch (error) {
      logging.error(lineOf(text, ...details, error));
      throw error;
    }
  }

  /** An empty certificate takes the place of the one that the device holds. */
  const clearCertificate = (id: string, type: enumCertificateType, what: string): Promise<void> =>
    explained(
      device.installCertificateAsync(id, type, ''),
      `${SOURCE}, installCertificateAsync while resetting ${what}`,
      id,
    ).catch(() => undefined);

  async function resetRootCert(id: string): Promise<void> {
    if (await isFeatureSupported(id, enumDeviceFeature.EthernetAuthenticationCertificate))
      await clearCertificate(id, enumCertificateType.IEEE8021X_SERVER_CA, 'root cert');
  }

  async function setNetworkAuthenticationIdentity(
    id: string,
    { connectionType, networkAuthMode, userName, password }: NetworkAuthCredentials,
  ): Promise<void> {
    const target = devices.get(id, notFound.long);
    const which = [target.deviceID, target.deviceName];
    const mode = target.setNetworkAuthenticationModeAsync(connectionType, networkAuthMode);
    await explained(mode, 'setNetworkAuthenticationModeAsync', ...which);
    const identity = target.setNetworkAuthenticationIdentityAsync(connectionType, userName, password);
    await explained(identity, 'setNetworkAuthenticationIdentityAsync', ...which);
  }

  return {
    ...device,
    resetRootCert,
    setNetworkAuthenticationIdentity,
    resetProxyRootCert: (id: string): Promise<void> =>
      clearCertificate(id, enumCertificateType.PROXY_SERVER_CA, 'proxy root cert'),

    /** The interface has to be off meanwhile. */
    async setUpCertificateAuthentication(
      id: string,
      certificates: CertificateInfo[],
      identity: NetworkAuthCredentials,
    ): Promise<void> {
      const target = devices.get(id, notFound.long);
      const { connectionType, networkAuthMode } = identity;
      const which = [target.deviceID, target.deviceName];
      const { IEEE8021X_SERVER_CA } = enumCertificateType;
      const isAskedFor = networkAuthMode !== enumNetworkAuthMode.NONE;
      if (!certificates.some(({ certificateType }) => certificateType === IEEE8021X_SERVER_CA))
        await resetRootCert(id);
      for (const { certificateType, certificate } of isAskedFor ? certificates : []) {
        const installation = device.installCertificateAsync(id, certificateType, certificate);
        await explained(installation, `${SOURCE}, installCertificateAsync`, ...which, certificateType);
      }
      const login = setNetworkAuthenticationIdentity(id, identity);
      const operation = `${SOURCE}, setNetworkAuthenticationIdentity`;
      await explained(login, operation, ...which, connectionType, networkAuthMode);
    },
  };
}

export type NetworkAuthenticationOperations = ReturnType<typeof networkAuthenticationOperations>;
