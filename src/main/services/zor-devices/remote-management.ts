import type { MorvaFailure } from '@ostrel/morva-sdk';
import {
  type CertificateInfo,
  type ManagementUrlValidationResult,
  type ProxySettings,
  enumAPIReturnCode,
} from '@shared/models';

import { codeOf, textOf } from '../../helpers/failures';
import { type LoggingService } from '../logging/logging.service';
import { type AttachedDevices, notFound } from './attached-devices';
import { answer, ask, operationsOf, passOn } from './device-calls';
import { type NetworkAuthenticationOperations } from './network-authentication';

/** How long a device may take to reach its management service, in milliseconds. */
export const ONDRIX_MANAGEMENT_TIMEOUT = 60_000;

/** Connecting a device with the service that manages it, and the password that protects its settings. */
export function remoteManagementOperations(
  devices: AttachedDevices,
  logging: Pick<LoggingService, 'error'>,
  {
    installCertificateAsync,
    resetProxyRootCert,
  }: Pick<NetworkAuthenticationOperations, 'installCertificateAsync' | 'resetProxyRootCert'>,
) {
  const device = operationsOf(devices, {
    isRemoteManagementEnabledAsync: ask('isRemoteManagementEnabledAsync', answer(false)),
    getDeviceOndrixUrl: ask('getOndrixUrlAsync', passOn),
    getDevicePassword: ask('getPasswordProvisioningAsync', passOn),
    setDevicePassword: ask('setPasswordProvisioningAsync', passOn),
  });

  /** Resolves with what went wrong, empty when nothing did. */
  async function installRootCertificate(
    id: string,
    root: CertificateInfo | null | undefined,
  ): Promise<ManagementUrlValidationResult['installCertificateMessage']> {
    if (!root) return '';
    try {
      await installCertificateAsync(id, root.certificateType, root.certificate);
      return '';
    } catch (error) {
      logging.error(`error while installing root certificate for device with id ${id}`, error);
      return error as MorvaFailure;
    }
  }

  /** The device's own words for why it can't reach the service, where it has some. */
  async function explain(id: string, failure: unknown): Promise<string> {
    const unexplained = 'error validating url';
    if (codeOf(failure) !== enumAPIReturnCode.NetworkRequest_Fail) return unexplained;
    try {
      return (await devices.get(id).getOndrixManagementNetworkStatusAsync()).message || unexplained;
    } catch (error) {
      logging.error(`Error getting Ondrix management status. error: ${textOf(error)}`);
      return unexplained;
    }
  }

  return {
    ...device,

    async setDeviceOndrixUrl(id: string, url: string, timeout = ONDRIX_MANAGEMENT_TIMEOUT) {
      return devices.get(id).setOndrixUrlAsync(url, timeout);
    },

    async toggleRemoteManagementAsync(id: string, enable: boolean): Promise<void> {
      const target = devices.get(id, notFound.long);
      try {
        await target.enableRemoteManagementAsync(enable, 0);
      } catch (error) {
        // A device without a network can't reach the service yet; it is switched over all the same.
        const code = codeOf(error);
        if (code === undefined || code === enumAPIReturnCode.NetworkRequest_Fail) return;
        const which = `enable: ${enable} | id: ${target.deviceID} | device: ${target.deviceName}`;
        logging.error(`enableRemoteManagementAsync: ${which} | ${textOf(error)}`);
        throw error;
      }
    },

    async applyOndrixManagement(id: string, url: string): Promise<true> {
      const target = devices.find(id);
      if (!target) throw new Error(`Device with ID ${id} not found`);
      try {
        await target.enableRemoteManagementAsync(true, ONDRIX_MANAGEMENT_TIMEOUT);
        await target.setOndrixUrlAsync(url, ONDRIX_MANAGEMENT_TIMEOUT);
        return true;
      } catch (error) {
        logging.error(`Error applying ondrix management: ${textOf(error)}`);
        throw error;
      }
    },

    /** Lets the device try the address. A proxy certificate that can't be installed doesn't fail the check by itself. */
    async validateDeviceOndrixUrl(
      id: string,
      ondrixUrl: string,
      proxy: ProxySettings | null | undefined,
      rootCertificate: CertificateInfo | null | undefined,
    ): Promise<ManagementUrlValidationResult> {
      const target = devices.get(id, notFound.long);
      await resetProxyRootCert(id);
      const installCertificateMessage = await installRootCertificate(id, rootCertificate);
      try {
        await target.configureOndrixManagementAsync(ondrixUrl, proxy, ONDRIX_MANAGEMENT_TIMEOUT);
        return {
          connectionStatus: true,
          ethernetEnabled: 1,
          ondrixManagementEnabled: 1,
          ondrixUrl,
          message: '',
          installCertificateMessage,
        };
      } catch (error) {
        logging.error(`Device ${id} could not validate the management address: ${textOf(error)}`);
        const message = await explain(id, error);
        return { connectionStatus: false, ondrixUrl, message, installCertificateMessage };
      }
    },
  };
}
