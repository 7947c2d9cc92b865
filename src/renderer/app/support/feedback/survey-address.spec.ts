/*
 * Checks the survey addresses by parsing them again, which shows what a receiver would read.
 */
import { type PlatformInfo } from '@shared/models';
import { deviceSurvey, softwareSurvey } from './survey-address';

const system = (platform: string): PlatformInfo => ({
  platform,
  arch: 'x64',
  release: '10.0',
  isWindows: false,
  isMac: false,
  isLinux: false,
});

describe('The address of a survey', () => {
  it('carries every value unharmed', () => {
    // The name holds `&`, `#`, `+` and `%`, which would split, cut or alter the query if they were
    // not encoded.
    const device = {
      deviceName: "Tom & Ann's #1 + 100%",
      vendorId: 2830,
      productId: 1792,
      serialNumber: 'A=1',
      firmwareVersion: { self: '1.2.3', child: '', components: [] },
    };
    // The ids are expected in hexadecimal: 2830 is 11 × 256 + 14, hence b0e, and 1792 is 7 × 256,
    // hence 700.
    const query = new URL(deviceSurvey(device, system('win32'), '8.3')).searchParams;

    expect(Object.fromEntries(query)).toEqual({
      appname: 'morvapallex',
      appver: '8.3',
      vid: 'b0e',
      pid: '700',
      esn: 'A=1',
      firmware: '1.2.3',
      prodname: "Tom & Ann's #1 + 100%",
      skipProdReg: 'FALSE',
      os: 'Windows-x64',
      osver: '10.0',
    });
  });

  it.each([
    ['darwin', 'Mac-x64'],
    ['linux', 'Unknown-x64'],
  ])('names %s as %s', (platform, os) => {
    expect(new URL(softwareSurvey(system(platform), '8')).searchParams.get('os')).toBe(os);
  });
});
