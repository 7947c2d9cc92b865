/*
 * Collects the web pages the app links to under short keys, most of them built on one shared site
 * address, so that a move is one change.
 */
import { MAKER_SITE, ONDRIX_SITE } from '@shared/contract/addresses';

export const webAddresses = {
  pallex: `${MAKER_SITE}/pallex`,
  support: `${MAKER_SITE}/support#/`,
  firmwareRecovery: `${MAKER_SITE}/supportpages/firmware-update-recovery`,
  registration: `${MAKER_SITE}/product-registration`,
  videoRegistration: `${MAKER_SITE}/videoregister`,
  softwareAndApps: `${MAKER_SITE}/software-and-services`,
  ondrix: ONDRIX_SITE,
  survey: `${MAKER_SITE}/nps/mp/feedback`,
  earlyAdopters: 'https://feedback.morva.example/UX/KVU.html',
} as const;
