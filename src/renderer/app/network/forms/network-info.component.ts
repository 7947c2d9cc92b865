/*
 * Turns one configuration into pairs of label and value and shows them as a description list. A
 * wireless configuration puts its own rows first, the EAP method follows for a cable or an
 * enterprise protocol, and the two addresses close the list. The wording comes from the helpers in
 * network-texts.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { type ConnectedWlanConfig, type enumNetworkAuthMode } from '@shared/models';
import { eapMethodName, mapBssid, mapFrequency, securityOf } from './network-texts';

export interface NetworkInfoConfig {
  /** Missing for a cable. */
  wlanConfig?: ConnectedWlanConfig | null;
  ipAddress: string;
  macAddress: string;
  authMode?: enumNetworkAuthMode;
}

/** How a device is connected, as whoever runs the network wants to know it. */
@Component({
  selector: 'app-network-info',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <dl>
      @for (row of rows(); track row[0]) {
        <dt>{{ row[0] }}</dt>
        <dd class="selectable">{{ row[1] }}</dd>
      }
    </dl>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: var(--space-2) var(--space-4);
    }

    dt {
      color: var(--text-quiet);
    }

    dd {
      overflow-wrap: anywhere;
    }
  `,
})
export class NetworkInfoComponent {
  readonly config = input.required<NetworkInfoConfig>();

  /**
   * The template tracks rows by their label, so labels have to stay unique. A cable without an
   * authMode still gets its EAP row, which then reads None.
   */
  protected readonly rows = computed((): [label: string, value: string][] => {
    const { wlanConfig: wlan, ipAddress, macAddress, authMode } = this.config();
    return [
      ...(wlan ? wlanRows(wlan) : []),
      ...(!wlan || securityOf(wlan.Protocol).isEnterprise
        ? [['EAP method:', eapMethodName(authMode)] as [string, string]]
        : []),
      ['IP Address:', ipAddress],
      ['Physical Address (MAC):', macAddress],
    ];
  });
}

/**
 * A frequency of 2437 MHz becomes 2.4 GHz and 5220 becomes 5 GHz; a protocol the program doesn't
 * know takes the name of the unsupported one.
 */
const wlanRows = ({ SSID, BSSID, Frequency, Protocol }: ConnectedWlanConfig): [string, string][] => [
  ['SSID:', SSID],
  ['BSSID:', mapBssid(BSSID)],
  ['Network frequency:', mapFrequency(Frequency)],
  ['Network security:', securityOf(Protocol).name],
];
