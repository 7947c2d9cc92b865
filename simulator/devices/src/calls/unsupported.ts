/*
 * Supplies one answer for each SDK call that the simulation has no behaviour for, so that a caller
 * finds a function under every listed name. Calls in the first list throw Not_Supported; the
 * questions in the second answer false.
 */
import { Refusal } from '../refusal';
import { enumAPIReturnCode } from '../vocabulary';

/** Calls of the SDK that this program doesn't use: the simulated devices lack what they are about. */
const refused = [
  'getConstantsAsync',
  'getMeta',
  'getProductRegistrationPackageAsync',
  'getLockAsync',
  'releaseLockAsync',
  'getLatestFirmwareInformationAsync',
  'checkForFirmwareUpdateAsync',
  'downloadFirmwareAsync',
  'cancelFirmwareDownloadAsync',
  'updateFirmwareAsync',
  'downloadFirmwareUpdaterAsync',
  'enableFirmwareLockAsync',
  'getLanguagePackInformationAsync',
  'setTimestampAsync',
  'getTimestampAsync',
  'offhookAsync',
  'onhookAsync',
  'muteAsync',
  'unmuteAsync',
  'ringAsync',
  'unringAsync',
  'holdAsync',
  'resumeAsync',
  'setOnlineAsync',
  'setBusyLightStatusAsync',
  'getBusyLightStatusAsync',
  'getSupportedButtonEventsAsync',
  'getButtonFocusAsync',
  'releaseButtonFocusAsync',
  'getRemoteMmiFocusAsync',
  'releaseRemoteMmiFocusAsync',
  'setRemoteMmiActionAsync',
  'uploadRingtoneAsync',
  'getAudioFileParametersForUploadAsync',
  'playRingtoneAsync',
  'setBTLinkQualityChangeEventsEnabledAsync',
  'triggerDECTPairingAsync',
  'getWLANConfigurationAsync',
  'getTimeOfLastOndrixConnectionAsync',
  'getOndrixNetworkConfigurationAsync',
  'getSecondVideoStreamAsync',
  'setSecondVideoStreamAsync',
  'getRoomCapacityAsync',
  'setRoomCapacityAsync',
  'getRoomCapacityNotificationEnabledAsync',
  'setRoomCapacityNotificationEnabledAsync',
  'getNotificationStyleAsync',
  'setNotificationStyleAsync',
  'getNotificationUsageAsync',
  'setNotificationUsageAsync',
] as const;

/**
 * These ask whether something is so, and false is a proper answer, so a caller can go on without
 * catching an error.
 */
const denied = [
  'isCertifiedForSkypeForBusinessAsync',
  'isLockedAsync',
  'isFirmwareLockEnabledAsync',
  'isOffHookSupportedAsync',
  'isMuteSupportedAsync',
  'isRingerSupportedAsync',
  'isHoldSupportedAsync',
  'isOnlineSupportedAsync',
  'isBusyLightSupportedAsync',
  'isRemoteMmiInFocusaAsync',
] as const;

/**
 * Gives every name the same function. Object.fromEntries forgets the names in its type, so the
 * cast brings them back; that works because the lists are `as const`.
 */
const rows = <Name extends string, Row>(names: readonly Name[], row: Row) =>
  Object.fromEntries(names.map((name) => [name, row])) as Record<Name, Row>;

export const unsupportedCalls = {
  ...rows(refused, (..._args: unknown[]): unknown => {
    // Thrown whatever the arguments are, before any promise exists.
    throw new Refusal(enumAPIReturnCode.Not_Supported);
  }),
  ...rows(denied, () => false),
};
