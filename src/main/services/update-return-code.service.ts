/*
 * Turns whatever return code comes in into one same error message; a missing code becomes -1.
 */
import { type FirmwareReturnCode, ReturnCodeType } from '@shared/models';

export class UpdateReturnCodeService {
  onUpdateReturnCode(code = -1): FirmwareReturnCode {
    const text = 'Please try again.\n\nIf the error persists, contact Morva Support.';
    return { code, type: ReturnCodeType.Error, title: 'Something went wrong', text };
  }
}
