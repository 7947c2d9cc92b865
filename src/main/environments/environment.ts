import { environment as production } from './environment.prod';

export interface Environment {
  /** Base address of the remote-management service that an installation without a deployment file asks. */
  readonly defaultOndrixUrl: string;
  /** By which the device SDK knows the program. */
  readonly sdkApplicationKey: string;
  /** Whose signature an installer of the application must carry. */
  readonly publisher: string;
}

const development: Environment = {
  defaultOndrixUrl: process.env['MORVA_PALLEX_ONDRIX_URL'] || 'http://127.0.0.1:4180',
  publisher: production.publisher,
  sdkApplicationKey: process.env['MORVA_PALLEX_SDK_KEY'] ?? '',
};

/** The build replaces `NODE_ENV` by its text, so only one of the two records is left in the program. */
export const isProductionBuild = process.env['NODE_ENV'] === 'production';

export const environment: Environment = isProductionBuild ? production : development;
