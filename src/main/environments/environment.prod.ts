import { type Environment } from './environment';

export const production: Environment = {
  defaultOndrixUrl: 'https://ondrix.morva.example',
  publisher: 'Morva',
  sdkApplicationKey: '',
  mediaConversionUrl: 'https://media.morva.example/convert/',
  registrationUrl: 'https://www.morva.example',
};
