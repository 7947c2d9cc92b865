import { production } from './environment.prod';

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
  /** The maker's command-line tool that updates devices; a relative path starts beside the program. Empty for none. */
  readonly firmwareUpdaterPath: string;
  /** The maker's program that speaks with call programs. Empty for the places where installers put it. */
  readonly softphoneHelperPath: string;
}

const development: Environment = {
  ...production,
  defaultOndrixUrl: 'http://127.0.0.1:4180',
  mediaConversionUrl: 'http://127.0.0.1:4180/convert/',
};

/** What can be set for a run, by which variable. The publisher can't: it says whom to trust. */
const variables = {
  defaultOndrixUrl: 'MORVA_PALLEX_ONDRIX_URL',
  sdkApplicationKey: 'MORVA_PALLEX_SDK_KEY',
  mediaConversionUrl: 'MORVA_PALLEX_MEDIA_URL',
  registrationUrl: 'MORVA_PALLEX_REGISTRATION_URL',
  firmwareUpdaterPath: 'MORVA_PALLEX_FIRMWARE_UPDATER',
  softphoneHelperPath: 'MORVA_PALLEX_SOFTPHONE_HELPER',
} satisfies Partial<Record<keyof Environment, string>>;

const set = Object.entries(variables)
  .map(([field, name]) => [field, process.env[name]])
  .filter(([, value]) => value);

/** Fixed when the program is built. */
export const isProductionBuild = process.env.NODE_ENV === 'production';

export const environment: Environment = {
  ...(isProductionBuild ? production : development),
  ...(Object.fromEntries(set) as Partial<Environment>),
};
