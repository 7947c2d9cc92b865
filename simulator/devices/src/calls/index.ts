import { audioCalls } from './audio';
import { batteryCalls } from './battery';
import { bluetoothCalls } from './bluetooth';
import { cameraCalls } from './camera';
import { clockCalls } from './clock';
import { dectCalls } from './dect';
import { firmwareCalls } from './firmware';
import { identityCalls } from './identity';
import { imageQualityCalls } from './image-quality';
import { logCalls } from './logs';
import { managementCalls } from './management';
import { mediaCalls } from './media';
import { networkCalls } from './network';
import { remoteControlCalls } from './remote-control';
import { settingsCalls } from './settings';
import { unsupportedCalls } from './unsupported';
import { wlanCalls } from './wlan';

/** What the program can ask of a device: a row for each call, in files by subject. */
export const calls = {
  ...identityCalls,
  ...firmwareCalls,
  ...settingsCalls,
  ...batteryCalls,
  ...remoteControlCalls,
  ...clockCalls,
  ...audioCalls,
  ...mediaCalls,
  ...logCalls,
  ...bluetoothCalls,
  ...dectCalls,
  ...networkCalls,
  ...wlanCalls,
  ...managementCalls,
  ...cameraCalls,
  ...imageQualityCalls,
  ...unsupportedCalls,
};
