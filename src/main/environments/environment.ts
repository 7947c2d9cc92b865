import { environment as production } from './environment.prod';

export interface Environment {
  /** Base address of the remote-management service that an installation without a deployment file asks. */
  readonly defaultOndrixUrl: string;
  /** By which the device SDK knows the program. */
  readonly sdkApplicationKey: string;
  /** Whose signature an installer of the application must carry. */
  readonly publisher: string;
  /** Turns pictures and sounds into the form that devices take. Ends in a slash. */
  readonly mediaConversionUrl: string;
  /** The maker's site, where products are registered. */
  readonly registrationUrl: string;
}

const development: Environment = {
  defaultOndrixUrl: process.env['MORVA_PALLEX_ONDRIX_URL'] || 'http://127.0.0.1:4180',
  publisher: production.publisher,
  sdkApplicationKey: process.env['MORVA_PALLEX_SDK_KEY'] ?? '',
  mediaConversionUrl: process.env['MORVA_PALLEX_MEDIA_URL'] || 'http://127.0.0.1:4180/convert/',
  registrationUrl: process.env['MORVA_PALLEX_REGISTRATION_URL'] || 'https://www.morva.example',
};

/** The build replaces `NODE_ENV` by its text, so only one of the two records is left in the program. */
export const isProductionBuild = process.env['NODE_ENV'] === 'production';

export const environment: Environment = isProductionBuild ? production : development;
