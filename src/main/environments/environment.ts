import { environment as production } from './environment.prod';

export interface Environment {
  /** Base address of the remote-management service that an installation without a deployment file asks. */
  readonly defaultOndrixUrl: string;
}

const development: Environment = {
  defaultOndrixUrl: process.env['MORVA_PALLEX_ONDRIX_URL'] || 'http://127.0.0.1:4180',
};

/** The build replaces `NODE_ENV` by its text, so only one of the two records is left in the program. */
export const isProductionBuild = process.env['NODE_ENV'] === 'production';

export const environment: Environment = isProductionBuild ? production : development;
