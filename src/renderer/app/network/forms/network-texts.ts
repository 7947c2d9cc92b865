import { type WlanProtocol, enumNetworkAuthMode, enumWLANProtocol, wlanProtocols } from '@shared/models';

const eapMethodNames: Partial<Record<enumNetworkAuthMode, string>> = {
  [enumNetworkAuthMode.MSCHAPv2]: 'MSCHAPv2 (credentials)',
  [enumNetworkAuthMode.CERT]: 'Certificate',
};

/** A device may know protocols that the program doesn't. */
export const securityOf = (protocol: enumWLANProtocol = enumWLANProtocol.UNSUPPORTED): WlanProtocol =>
  wlanProtocols[protocol] ?? wlanProtocols[enumWLANProtocol.UNSUPPORTED];

export const eapMethodName = (mode?: enumNetworkAuthMode): string => eapMethodNames[mode!] ?? 'None';

/** 2 or 5: the band of a frequency in MHz. */
export const bandOf = (frequency: number): 2 | 5 => (Math.floor(frequency / 1000) === 2 ? 2 : 5);

export const mapFrequency = (frequency: number): string => (bandOf(frequency) === 2 ? '2.4 GHz' : '5 GHz');

/** The address of an access point, which devices report as a number or as its digits. */
export function mapBssid(bssid: string | number): string {
  const digits = typeof bssid === 'number' ? bssid.toString(16).padStart(12, '0').toUpperCase() : bssid;
  return /[^0-9a-f]/i.test(digits) ? digits : (digits.match(/..?/g) ?? []).join(':');
}
