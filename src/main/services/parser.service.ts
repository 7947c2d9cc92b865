/*
 * Rejects every description with the same error, without reading it.
 */
import { type FirmwareInfo } from '@shared/models';

export class ParserService {
  getFirmwareFileInfo(_description: string): FirmwareInfo {
    throw new Error('Invalid XML document string');
  }
}
