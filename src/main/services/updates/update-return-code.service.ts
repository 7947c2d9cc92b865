import { type FirmwareReturnCode, ReturnCodeType } from '@shared/models';

const unknownEnd = {
  type: ReturnCodeType.Error,
  title: 'Something went wrong',
  text: 'Please try again.\n\nIf the error persists, contact Morva Support.',
};

/** What the updater's exit codes mean for the user; it ends with the same ones on every system. */
const ends = new Map<number | undefined, Omit<FirmwareReturnCode, 'code'>>([
  [0, { type: ReturnCodeType.Success, title: 'Update completed', text: 'Your device is up to date.' }],
  [
    22,
    {
      type: ReturnCodeType.Error,
      title: 'The device could not be updated',
      text: 'Disconnect the device, connect it again and repeat the update.\n\nIf the error persists, contact Morva Support.',
    },
  ],
  [
    25,
    {
      type: ReturnCodeType.Info,
      title: 'Complete the update',
      text: 'Disconnect the device and connect it again to complete the update.',
    },
  ],
  [
    28,
    {
      type: ReturnCodeType.Info,
      title: 'Complete the update',
      text: 'Place the earbuds in the charging case and close it to complete the update.',
    },
  ],
]);

/** Words the end of a firmware update for the user. */
export class UpdateReturnCodeService {
  /** @param code none when the updater broke off */
  onUpdateReturnCode(code?: number): FirmwareReturnCode {
    return { code: code ?? -1, ...(ends.get(code) ?? unknownEnd) };
  }
}
