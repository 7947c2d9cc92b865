import { enumNetworkAuthMode, enumWLANProtocol } from '@shared/models';

const securityNames: Partial<Record<enumWLANProtocol, string>> = {
  [enumWLANProtocol.WPA_PERSONAL]: 'WPA-Personal',
  [enumWLANProtocol.WPA2_PERSONAL]: 'WPA2-Personal',
  [enumWLANProtocol.WPA_ENTERPRISE]: 'WPA-Enterprise',
  [enumWLANProtocol.WPA2_ENTERPRISE]: 'WPA2-Enterprise',
};

const eapMethodNames: Partial<Record<enumNetworkAuthMode, string>> = {
  [enumNetworkAuthMode.MSCHAPv2]: 'MSCHAPv2 (credentials)',
  [enumNetworkAuthMode.CERT]: 'Certificate',
};

export const securityName = (protocol?: enumWLANProtocol): string => securityNames[protocol!] ?? '';

export const eapMethodName = (mode?: enumNetworkAuthMode): string => eapMethodNames[mode!] ?? 'None';

export const isEnterprise = (protocol?: enumWLANProtocol): boolean =>
  protocol === enumWLANProtocol.WPA_ENTERPRISE || protocol === enumWLANProtocol.WPA2_ENTERPRISE;

export const isWpa2 = (protocol?: enumWLANProtocol): boolean =>
  protocol === enumWLANProtocol.WPA2_PERSONAL || protocol === enumWLANProtocol.WPA2_ENTERPRISE;

/** 2 or 5: the band of a frequency in MHz. */
export const bandOf = (frequency: number): 2 | 5 => (Math.floor(frequency / 1000) === 2 ? 2 : 5);

export const mapFrequency = (frequency: number): string => (bandOf(frequency) === 2 ? '2.4 GHz' : '5 GHz');

/** The address of an access point, which devices report as a number or as its digits. */
export function mapBssid(bssid: string | number): string {
  const digits = typeof bssid === 'number' ? bssid.toString(16).padStart(12, '0').toUpperCase() : bssid;
  return /[^0-9a-f]/i.test(digits) ? digits : (digits.match(/..?/g) ?? []).join(':');
}
