import {
  type DeviceNetworkInterface,
  enumDeviceFeature,
  enumNetworkInterface,
  type IPv4Status,
  type NetworkStatus,
  type SupportedAuthenticationType,
} from '@shared/models';

import { answerOr } from '../../helpers/answer-or';
import { createNetworkInterfaceEvent, IPv4ToString } from '../analytics/analytics-events';
import { type DeviceAdapter } from './device-adapter';
import { type DevicesService } from './devices.service';
import { type Neighbours } from './neighbours';

const macAddressToHex = (bytes: readonly number[] | null | undefined): string =>
  (bytes ?? [])
    .map((byte) => byte.toString(16).padStart(2, '0'))
    .join(':')
    .toUpperCase();

interface AuthenticationFeatures {
  credentials: enumDeviceFeature;
  certificate: enumDeviceFeature;
}

const authenticationFeatures: Partial<Record<enumNetworkInterface, AuthenticationFeatures>> = {
  [enumNetworkInterface.ETHERNET]: {
    credentials: enumDeviceFeature.EthernetAuthenticationMSCHAPv2,
    certificate: enumDeviceFeature.EthernetAuthenticationCertificate,
  },
  [enumNetworkInterface.WLAN]: {
    credentials: enumDeviceFeature.WLANAuthenticationMSCHAPv2,
    certificate: enumDeviceFeature.WLANAuthenticationCertificate,
  },
};

/** The network interfaces that some devices have of their own. */
export class DeviceNetwork {
  constructor(
    private readonly registry: DevicesService,
    private readonly around: Neighbours,
  ) {}

  /** An interface exists where its hardware address can be read. */
  async interfacesOf({ deviceId }: DeviceAdapter): Promise<DeviceNetworkInterface[] | undefined> {
    const [bluetooth, wlan, ethernet, wlanStatus, ethernetStatus] = await Promise.all([
      this.readMac(deviceId, enumNetworkInterface.BLUETOOTH),
      this.readMac(deviceId, enumNetworkInterface.WLAN),
      this.readMac(deviceId, enumNetworkInterface.ETHERNET),
      answerOr(undefined, () => this.registry.getWLANIPv4StatusAsync(deviceId)),
      answerOr(undefined, () => this.registry.getEthernetIPv4StatusAsync(deviceId)),
    ]);
    const found: (DeviceNetworkInterface | undefined)[] = [
      bluetooth === undefined ? undefined : { type: 'bluetooth', mac: bluetooth, ip: '' },
      wlan === undefined ? undefined : { type: 'wifi', mac: wlan, ip: ipOf(wlanStatus) },
      ethernet === undefined ? undefined : { type: 'ethernet', mac: ethernet, ip: ipOf(ethernetStatus) },
    ];
    const interfaces = found.filter((entry) => entry !== undefined);
    return interfaces.length ? interfaces : undefined;
  }

  async refreshInterfaces(device: DeviceAdapter): Promise<void> {
    const interfaces = await this.interfacesOf(device);
    if (!interfaces) return;
    device.networkInterfaces = interfaces;
    await this.around.analytics.postDeviceNetworkInterfacesAsync([
      createNetworkInterfaceEvent(device, interfaces),
    ]);
  }

  async statusOf(
    deviceId: string,
    networkInterface: enumNetworkInterface,
  ): Promise<NetworkStatus | undefined> {
    const status = await this.readIPv4Status(deviceId, networkInterface);
    if (!status) return undefined;
    return {
      deviceId,
      ...status,
      ipAddress: IPv4ToString(status.IP),
      macAddress: (await this.readMac(deviceId, networkInterface)) ?? '',
    };
  }

  async pushStatus(deviceId: string, networkInterface: enumNetworkInterface): Promise<void> {
    const status = await this.statusOf(deviceId, networkInterface);
    if (status) this.around.windows.deviceNetworkStatusChanged(status);
  }

  async supportedAuthentication(
    deviceId: string,
    connectionType: enumNetworkInterface,
  ): Promise<SupportedAuthenticationType> {
    const features = authenticationFeatures[connectionType];
    if (!features) return { credentials: false, certificate: false };
    return {
      credentials: await this.registry.isFeatureSupported(deviceId, features.credentials),
      certificate: await this.registry.isFeatureSupported(deviceId, features.certificate),
    };
  }

  private async readIPv4Status(
    deviceId: string,
    networkInterface: enumNetworkInterface,
  ): Promise<IPv4Status | undefined> {
    if (networkInterface === enumNetworkInterface.ETHERNET) {
      return this.registry.getEthernetIPv4StatusAsync(deviceId);
    }
    if (networkInterface === enumNetworkInterface.WLAN) return this.registry.getWLANIPv4StatusAsync(deviceId);
    return undefined;
  }

  private readMac(deviceId: string, networkInterface: enumNetworkInterface): Promise<string | undefined> {
    return answerOr(undefined, async () =>
      macAddressToHex(await this.registry.getMACAddressAsync(deviceId, networkInterface)),
    );
  }
}

const ipOf = (status: IPv4Status | undefined): string => (status ? IPv4ToString(status.IP) : '');
