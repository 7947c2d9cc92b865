import { type WlanNetwork, enumWLANProtocol } from '@shared/models';
import { mapBssid } from './network-texts';
import { availableNetworks } from './wlan-networks';

const { WPA_PERSONAL, WPA2_PERSONAL } = enumWLANProtocol;

const network = (SSID: string, signalStrength: number, frequency = 5220, protocol = WPA2_PERSONAL) =>
  ({ SSID, signalStrength, frequency, protocols: [[protocol, false]] }) as WlanNetwork;

it('lists the strongest networks first, and those of one level by name', () => {
  const scanned = [
    network('Zebra', -49),
    network('', -30),
    network('alpha', -60),
    network('Beta', -50),
    network('Near', -40),
  ];
  expect(availableNetworks(scanned).map(({ SSID }) => SSID)).toEqual(['Near', 'alpha', 'Beta', 'Zebra']);
});

it('offers each name once on each band: the strongest, and of equals the safest', () => {
  const scanned = [
    network('Rooms', -60, 2412),
    network('Rooms', -55, 2462),
    network('Rooms', -52, 5220, WPA_PERSONAL),
    network('Rooms', -52, 5220),
    network('Rooms', -70, 5745),
  ];
  expect(availableNetworks(scanned)).toEqual([scanned[3], scanned[1]]);
});

it.each([
  [189430211844, '00:2C:1A:EB:A5:04'],
  ['002c1aeba504', '00:2c:1a:eb:a5:04'],
  ['00-2C-1A-EB-A5-04', '00-2C-1A-EB-A5-04'],
])('shows the address %s of an access point as %s', (reported, shown) =>
  expect(mapBssid(reported)).toBe(shown),
);
