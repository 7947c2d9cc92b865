import { type Environment } from './environment';

export const environment: Environment = {
  defaultOndrixUrl: process.env['MORVA_PALLEX_ONDRIX_URL'] || 'https://ondrix.morva.example',
  publisher: 'Morva',
  sdkApplicationKey: process.env['MORVA_PALLEX_SDK_KEY'] ?? '',
  mediaConversionUrl: process.env['MORVA_PALLEX_MEDIA_URL'] || 'https://media.morva.example/convert/',
  registrationUrl: process.env['MORVA_PALLEX_REGISTRATION_URL'] || 'https://www.morva.example',
};
