/** The maker's public web site. */
export const MAKER_SITE = 'https://www.morva.example';

export const webAddresses = {
  pallex: `${MAKER_SITE}/pallex`,
  support: `${MAKER_SITE}/support#/`,
  firmwareRecovery: `${MAKER_SITE}/supportpages/firmware-update-recovery`,
  registration: `${MAKER_SITE}/product-registration`,
  videoRegistration: `${MAKER_SITE}/videoregister`,
  softwareAndApps: `${MAKER_SITE}/software-and-services`,
  ondrix: 'https://ondrix.morva.example',
  survey: `${MAKER_SITE}/nps/mp/feedback`,
  earlyAdopters: 'https://feedback.morva.example/UX/KVU.html',
} as const;
