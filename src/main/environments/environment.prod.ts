/*
 * Settles the values of a production build, which the development build also starts from and some
 * environment variables can replace for a run.
 */
import { MAKER_SITE, ONDRIX_SITE } from '@shared/contract/addresses';
import { type Environment } from './environment';

/**
 * A platform without an entry gets an empty path, which stands for no updater.
 */
const firmwareUpdaters: Partial<Record<NodeJS.Platform, string>> = {
  win32: 'MorvaFirmwareUpdate\\MorvaFirmwareUpdate.exe',
  darwin: '/Library/Application Support/MorvaFirmwareUpdate/MorvaFirmwareUpdate',
};

export const production: Environment = {
  defaultOndrixUrl: ONDRIX_SITE,
  publisher: 'Morva',
  sdkApplicationKey: '',
  mediaConversionUrl: 'https://media.morva.example/convert/',
  registrationUrl: MAKER_SITE,
  firmwareUpdaterPath: firmwareUpdaters[process.platform] ?? '',
  softphoneHelperPath: '',
};
