/*
 * Writes to a path only when the list of chosen files holds it for writing, and builds paths in
 * the system's special folders. Both methods log a failure and then pass it on to the caller.
 */
import { type SpecialDirectoryType } from '@shared/models';
import { app } from 'electron';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type LoggingService } from '../logging/logging.service';
import { type ChosenFiles } from './chosen-files';

/** Writes a file where the user told a page to. */
export class FileService {
  constructor(
    private readonly logging: Pick<LoggingService, 'error'>,
    private readonly chosenFiles: ChosenFiles,
  ) {}

  async writeToFile(filePath: string, data: string | Uint8Array): Promise<void> {
    try {
      await writeFile(this.chosenFiles.check(filePath, 'write'), data);
      // Comes after the write, so that a failed one leaves the choice standing and can be tried
      // again without a new dialog.
      this.chosenFiles.forget(filePath, 'write');
    } catch (error) {
      this.logging.error('FileService', 'writeToFile', error);
      throw error;
    }
  }

  getSpecialDirectory(name: SpecialDirectoryType, fileName: string): string {
    try {
      return join(app.getPath(name as Parameters<typeof app.getPath>[0]), fileName);
    } catch (error) {
      this.logging.error('FileService', 'getSpecialDirectory', 'error occurred', (error as Error).message);
      throw error;
    }
  }
}
