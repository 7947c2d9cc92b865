import { type WlanNetwork, type WlanProtocol } from '@shared/models';
import { bandOf, securityOf } from './network-texts';

/** 4 is the best; 0: the device doesn't know. */
export type SignalStrength = 0 | 1 | 2 | 3 | 4;

/** In levels, of a signal in dBm. */
export function signalStrength(signal: number): SignalStrength {
  const loss = Math.abs(signal);
  if (loss === 0) return 0;
  if (loss <= 48) return 4;
  if (loss <= 66) return 3;
  return loss <= 84 ? 2 : 1;
}

/** Networks have one row for each name and band, whichever access point is the best for it just now. */
export const placeOf = ({ SSID, frequency }: WlanNetwork): string => `${bandOf(frequency)} ${SSID}`;

export const securityOfNetwork = ({ protocols }: WlanNetwork): WlanProtocol =>
  securityOf(protocols?.[0]?.[0]);

/** What the user may choose from: the best entry for each name and band, the strongest first. */
export function availableNetworks(scanned: readonly WlanNetwork[]): WlanNetwork[] {
  const best = new Map<string, WlanNetwork>();
  for (const network of scanned.filter(({ SSID }) => SSID).sort(byRank)) {
    const place = placeOf(network);
    if (!best.has(place)) best.set(place, network);
  }
  return [...best.values()];
}

/** Signals sway all the time, so that networks of one level are ordered by name. */
function byRank(one: WlanNetwork, other: WlanNetwork): number {
  const difference = other.signalStrength - one.signalStrength;
  const isSameLevel = signalStrength(one.signalStrength) === signalStrength(other.signalStrength);
  return (
    (isSameLevel ? 0 : difference) ||
    one.SSID.localeCompare(other.SSID, undefined, { sensitivity: 'accent' }) ||
    difference ||
    securityOfNetwork(other).safety - securityOfNetwork(one).safety
  );
}
