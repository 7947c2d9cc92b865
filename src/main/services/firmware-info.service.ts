import { unreachable } from '../helpers/unreachable';

/** There is no firmware service to ask. */
export class FirmwareInfoService {
  getFirmwareInfo = unreachable;
  downloadFirmware = unreachable;
}
