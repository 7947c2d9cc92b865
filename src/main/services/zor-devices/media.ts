import { type enumHidState } from '@shared/models';

import { type LoggingService } from '../logging/logging.service';
import { type AttachedDevices, SOURCE } from './attached-devices';
import { answer, ask, failWith, operationsOf, rethrow, tell } from './device-calls';

/** Equalizer, uploads, clock and what softphones need of a device. */
export function mediaOperations(devices: AttachedDevices, logging: Pick<LoggingService, 'info'>) {
  const device = operationsOf(devices, {
    isMusicEqualizerSupported: ask('isEqualizerSupportedAsync', failWith(false), {
      logAs: 'isEqualizerSupported',
    }),
    isMusicEqualizerEnabled: ask('isEqualizerEnabledAsync', failWith(false), { logAs: 'isEqualizerEnabled' }),
    enableMusicEqualizer: tell('enableEqualizerAsync', rethrow, { logAs: 'enableMusciEqualizer' }),
    getMusicEqualizerParameters: ask('getEqualizerParametersAsync', rethrow),
    setMusicEqualizerParameters: tell('setEqualizerParametersAsync', rethrow, {
      logAs: 'setMusicEqualizerValues',
    }),
    getDeviceIsImageUploadSupported: ask('isUploadImageSupportedAsync', failWith(false)),
    getDeviceIsRingtoneUploadSupported: ask('isUploadRingtoneSupportedAsync', failWith(false)),
    isSetDateTimeSupported: ask('isSetDateTimeSupportedAsync', answer(false)),
    getDateTimeAsync: ask('getDateTimeAsync', answer(null)),
    setDateTime: tell('setDateTimeAsync'),
  });

  /** Resolves with whether the device took the file. */
  const upload =
    (method: 'uploadImageAsync' | 'uploadWavRingtoneAsync', logAs: string) =>
    async (id: string, filePath: string): Promise<boolean> => {
      const target = devices.get(id);
      try {
        await target[method](filePath);
        return true;
      } catch (error) {
        devices.logError(logAs, target, error);
        return false;
      }
    };

  return {
    ...device,

    uploadToDeviceImage: upload('uploadImageAsync', 'uploadToDeviceImage'),
    uploadToDeviceRingtone: upload('uploadWavRingtoneAsync', 'upload ringtone'),

    /** Softphones of one maker speak standard HID with a device, the others a dialect of it. */
    async setSoftphoneOnAttach(id: string, state: enumHidState): Promise<void> {
      const target = devices.get(id);
      try {
        if (!(await target.isQxHidStdHidSupportedAsync())) {
          logging.info(SOURCE, 'feature not supported', target.deviceName);
          return;
        }
        await target.setHidWorkingStateAsync(state);
        logging.info(SOURCE, 'set HID', state, target.deviceName);
      } catch (error) {
        devices.logError('set HID', target, error);
      }
    },
  };
}
