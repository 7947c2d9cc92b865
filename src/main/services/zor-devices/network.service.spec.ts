import { type WlanProtocolSupport, enumWLANProtocol } from '@shared/models';
import { describe, expect, it } from 'vitest';

import { NetworkService } from './network.service';

const { UNSUPPORTED, WPA_PERSONAL, WPA_ENTERPRISE } = enumWLANProtocol;
const service = new NetworkService({
  getUnsecuredNetworkProtocols: () => [WPA_PERSONAL, WPA_ENTERPRISE, UNSUPPORTED],
});
const network = (SSID: string, protocols?: WlanProtocolSupport[]) => ({
  SSID,
  BSSID: 1,
  frequency: 5745,
  signalStrength: -60,
  protocols,
});

describe('the networks that a device has found', () => {
  it.each<
    [found: WlanProtocolSupport[], shown: [...WlanProtocolSupport, suffix: string, isSecure: boolean][]]
  >([
    [[[2, true]], [[2, true, '', true]]],
    [[[1, true], [1, true]], [[1, true, '', false]]], // prettier-ignore
    [[[2, false], [2, true]], [[2, true, '', true]]], // prettier-ignore
    [
      [[4, true], [0, true]], // prettier-ignore
      [[0, true, '', false], [4, true, '(WPA2-EAP)', true]], // prettier-ignore
    ],
    [
      [[1, false], [1, true], [2, false], [2, true], [3, false]], // prettier-ignore
      [[1, true, '(WPA-PSK)', false], [2, true, '(WPA2-PSK)', true], [3, false, '(WPA-EAP)', false]], // prettier-ignore
    ],
  ])('%j becomes %j', (found, shown) => {
    const rows = service.mapWlanPropertiesIntoProtocols([network('Office', found)]);
    expect(rows.map((row) => [...row.protocols![0], row.suffix, row.isNetworkSecure])).toEqual(shown);
  });

  it('say their protocol when access points of one name differ in it', () => {
    const rows = service.mapWlanPropertiesIntoProtocols([
      network('Office', [[2, true]]),
      network('Office', [[3, true]]),
      network('Guests', [[3, true]]),
      network('Open'),
    ]);
    expect(rows.map(({ suffix }) => suffix)).toEqual(['(WPA2-PSK)', '(WPA-EAP)', '', '']);
  });

  it('go back to the device as it reported them', () => {
    const found = network('Office', [[2, true]]);
    const [row] = service.mapWlanPropertiesIntoProtocols([found]);
    expect(service.convertWLANType(row)).toEqual(found);
  });
});
