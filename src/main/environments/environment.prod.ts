import { type Environment } from './environment';

const firmwareUpdaters: Partial<Record<NodeJS.Platform, string>> = {
  win32: 'MorvaFirmwareUpdate\\MorvaFirmwareUpdate.exe',
  darwin: '/Library/Application Support/MorvaFirmwareUpdate/MorvaFirmwareUpdate',
};

export const production: Environment = {
  defaultOndrixUrl: 'https://ondrix.morva.example',
  publisher: 'Morva',
  sdkApplicationKey: '',
  mediaConversionUrl: 'https://media.morva.example/convert/',
  registrationUrl: 'https://www.morva.example',
  firmwareUpdaterPath: firmwareUpdaters[process.platform] ?? '',
  softphoneHelperPath: '',
};
