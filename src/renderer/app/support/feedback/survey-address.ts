/*
 * Builds the survey addresses for the program and for a device from plain values, without any
 * requests or state. Both go through `address`, which does the encoding.
 */
import { type PlatformInfo, type SerializedDevice } from '@shared/models';
import { webAddresses } from '../../window/web-addresses';

type RatedDevice = Pick<
  SerializedDevice,
  'deviceName' | 'vendorId' | 'productId' | 'serialNumber' | 'firmwareVersion'
>;

const systemNames: Record<string, string> = { darwin: 'Mac', win32: 'Windows' };

/**
 * A platform without a name gets the caller's fallback: linux on x64 becomes 'Unknown-x64' for the
 * software survey and '-x64' for a device.
 */
const systemOf = ({ platform, arch }: PlatformInfo, otherwise: string): string =>
  `${systemNames[platform] ?? otherwise}-${arch}`;

/**
 * Only the values are encoded, so `&` in a name becomes %26 and can't start a new parameter. Keys
 * are written as they are and must need no encoding.
 */
const address = (query: Record<string, string>): string =>
  `${webAddresses.survey}?${Object.entries(query)
    .map(([key, value]) => `${key}=${encodeURIComponent(value)}`)
    .join('&')}`;

/** Where the user gives feedback on the program. */
export const softwareSurvey = (system: PlatformInfo, appVersion: string): string =>
  address({
    appname: 'morvapallex',
    prodname: 'Morvapallex',
    os: systemOf(system, 'Unknown'),
    osver: system.release,
    appver: appVersion,
  });

/** Where the user rates a device. */
export const deviceSurvey = (device: RatedDevice, system: PlatformInfo, appVersion: string): string =>
  address({
    appname: 'morvapallex',
    appver: appVersion,
    vid: device.vendorId.toString(16),
    pid: device.productId.toString(16),
    esn: device.serialNumber,
    firmware: device.firmwareVersion?.self ?? '',
    prodname: device.deviceName,
    skipProdReg: 'FALSE',
    os: systemOf(system, ''),
    osver: system.release,
  });
