/*
 * Simulates uploads of pictures and ringtones: the file's first letters are checked, then time
 * passes in steps, and nothing of the content is kept. Both kinds run through `upload`, which
 * allows one upload per device at a time and reports to a callback.
 */
import { open } from 'node:fs/promises';
import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import { enumAPIReturnCode, enumUploadEventStatus } from '../vocabulary';

const STEP_MS = 150;
const STEP_PERCENT = 10;

const uploading = new WeakSet<SimulatedDevice>();

export const mediaCalls = {
  isUploadImageSupportedAsync: (device: SimulatedDevice) => device.has('ImageUpload'),
  isUploadRingtoneSupportedAsync: (device: SimulatedDevice) => device.has('RingtoneUpload'),

  uploadImageAsync: async (device: SimulatedDevice, file: string): Promise<void> => {
    if (!device.has('ImageUpload')) throw new Refusal(enumAPIReturnCode.Not_Supported);
    // Pictures must begin like a BMP file; their progress is told to nobody.
    await upload(device, file, 'BM', () => {});
  },

  uploadWavRingtoneAsync: async (device: SimulatedDevice, file: string): Promise<void> => {
    if (!device.has('RingtoneUpload')) throw new Refusal(enumAPIReturnCode.Not_Supported);
    await upload(device, file, 'RIFF', (status, percent) =>
      device.raise('onUploadProgress', status, percent),
    );
  },
};

async function upload(
  device: SimulatedDevice,
  file: string,
  firstLetters: string,
  tell: (status: enumUploadEventStatus, percent: number) => void,
): Promise<void> {
  // Outside the `try`, because a refusal here must not clear the mark of the upload that is
  // running. No `await` stands between check and mark, so two calls can't both get through.
  if (uploading.has(device)) throw new Refusal(enumAPIReturnCode.Upload_AlreadyInProgress);
  uploading.add(device);
  try {
    await expectFormat(file, firstLetters);
    // Tells 0, 10, up to 90, with 150 ms after each, so an upload takes about 1.5 seconds on the
    // device's clock before 100 is told.
    for (let percent = 0; percent < 100; percent += STEP_PERCENT) {
      tell(enumUploadEventStatus.Upload_InProgress, percent);
      await device.clock.wait(STEP_MS);
    }
    tell(enumUploadEventStatus.Upload_Completed, 100);
  } catch (error) {
    tell(enumUploadEventStatus.Upload_Error, 0);
    throw error;
  } finally {
    uploading.delete(device);
  }
}

async function expectFormat(path: string, firstLetters: string): Promise<void> {
  const file = await open(path).catch(() => {
    throw new Refusal(enumAPIReturnCode.File_Not_Accessible);
  });
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(firstLetters.length), 0);
    // Cutting at `bytesRead` makes a file shorter than the signature fail the comparison.
    const found = buffer.toString('latin1', 0, bytesRead);
    if (found !== firstLetters) throw new Refusal(enumAPIReturnCode.Return_ParameterFail);
  } finally {
    await file.close();
  }
}
