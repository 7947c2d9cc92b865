import {
  type WlanNetwork,
  type WlanProtocolSupport,
  type WlanScanEntry,
  type enumWLANProtocol,
  wlanProtocols,
} from '@shared/models';

import { type PackageConfigurationService } from '../cloud/package-configuration.service';

/** A device may know protocols that the program doesn't. */
const suffixOf = (protocol: enumWLANProtocol): string => wlanProtocols[protocol]?.suffix ?? '';

/** Shapes the wireless networks that a device reports for the people who choose among them. */
export class NetworkService {
  constructor(
    private readonly packageConfiguration: Pick<PackageConfigurationService, 'getUnsecuredNetworkProtocols'>,
  ) {}

  /** One row for each network and protocol. */
  mapWlanPropertiesIntoProtocols(networks: readonly WlanScanEntry[]): WlanNetwork[] {
    return networks.flatMap((network): WlanNetwork[] => {
      if (!network.protocols) return [{ ...network, suffix: '', isNetworkSecure: false }];
      return chooseByProtocol(network.protocols).map((support) => ({
        ...network,
        suffix: this.needsSuffix(networks, network.SSID, support[0]) ? suffixOf(support[0]) : '',
        protocols: [support],
        isNetworkSecure: this.isSecure(support[0]),
      }));
    });
  }

  addSecurityStatusToWLANNetwork<Network extends { Protocol?: enumWLANProtocol }>(
    network: Network,
  ): Network & { isNetworkSecure: boolean } {
    return { ...network, isNetworkSecure: this.isSecure(network.Protocol) };
  }

  /** The network as the device reported it. */
  convertWLANType({ SSID, BSSID, frequency, signalStrength, protocols }: WlanScanEntry): WlanScanEntry {
    return { SSID, BSSID, frequency, signalStrength, protocols };
  }

  /** Only a name that is offered with several protocols has to say which one a row means. */
  private needsSuffix(networks: readonly WlanScanEntry[], name: string, protocol: enumWLANProtocol): boolean {
    return networks.some(
      ({ SSID, protocols = [] }) =>
        SSID === name && protocols.some(([other]) => suffixOf(other) !== suffixOf(protocol)),
    );
  }

  private isSecure(protocol: enumWLANProtocol | undefined): boolean {
    if (!protocol) return false;
    return !this.packageConfiguration.getUnsecuredNetworkProtocols().includes(protocol);
  }
}

/** Of each protocol the support with fast transition, if there is one; in the order of the protocols' numbers. */
function chooseByProtocol(supports: readonly WlanProtocolSupport[]): WlanProtocolSupport[] {
  const chosen = new Map<enumWLANProtocol, WlanProtocolSupport>();
  for (const support of supports) {
    const [protocol, fastTransition] = support;
    const known = chosen.get(protocol);
    if (!known || (fastTransition && !known[1])) chosen.set(protocol, support);
  }
  return [...chosen.values()].sort(([a], [b]) => a - b);
}
