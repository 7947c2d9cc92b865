import { type Environment } from './environment';

export const environment: Environment = {
  defaultOndrixUrl: process.env['MORVA_PALLEX_ONDRIX_URL'] || 'https://ondrix.morva.example',
  publisher: 'Morva',
  sdkApplicationKey: process.env['MORVA_PALLEX_SDK_KEY'] ?? '',
};
