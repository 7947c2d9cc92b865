import { type SpecialDirectoryType } from '@shared/models';
import { app } from 'electron';
import { writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { type LoggingService } from '../logging/logging.service';

/** Writes a file where the user told a page to. */
export class FileService {
  /** For each page the path that its last save dialog gave. */
  private readonly chosen = new Map<number, string>();

  constructor(private readonly logging: Pick<LoggingService, 'error'>) {}

  /** The user chose the path in a save dialog of the page; the page may write there. */
  permitWriting(pageId: number, filePath: string): void {
    this.chosen.set(pageId, resolve(filePath));
  }

  async writeToFile(pageId: number, filePath: string, data: string | Uint8Array): Promise<void> {
    try {
      if (this.chosen.get(pageId) !== resolve(filePath))
        throw new Error(`"${filePath}" was not chosen in a save dialog.`);
      await writeFile(filePath, data);
      this.chosen.delete(pageId);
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
