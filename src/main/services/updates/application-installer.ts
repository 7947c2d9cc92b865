import { app, dialog, type MessageBoxOptions } from 'electron';
import { mkdir, mkdtemp } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { cleanUp } from '../../helpers/file-helpers';

interface Needs {
  download(url: string, filePath: string): Promise<unknown>;
  isTrusted(installer: string): Promise<boolean>;
  run(installer: string): Promise<unknown>;
}

const failure: MessageBoxOptions = {
  type: 'error',
  message: 'Morva Pallex was not updated',
  detail:
    'The downloaded installer is damaged, does not come from the publisher or could not be started. Please try again later.',
};

/**
 * Downloads of the application's own updates. A page gives each a name and later asks for it to be run by this name;
 * where the file lies is decided here, so that nothing but a checked download can be run.
 */
export class ApplicationInstaller {
  private readonly folder = join(app.getPath('userData'), 'installers');
  private readonly downloads = new Map<string, string>();
  /** What an earlier run left behind has been installed or given up. */
  private readonly isCleared: Promise<void>;

  constructor(private readonly needs: Needs) {
    // An installer that still runs keeps its file until the next start.
    this.isCleared = cleanUp(this.folder);
  }

  async download(url: string, name: string): Promise<void> {
    await this.isCleared;
    await mkdir(this.folder, { recursive: true });
    const installer = join(await mkdtemp(join(this.folder, 'update-')), `installer${extname(name)}`);
    await this.needs.download(url, installer);
    this.downloads.set(name, installer);
  }

  async run(name: string): Promise<void> {
    const installer = this.downloads.get(name);
    if (!installer) throw new Error(`"${name}" was not downloaded`);
    try {
      if (!(await this.needs.isTrusted(installer)))
        throw new Error(`The installer "${name}" is not signed by the publisher`);
      await this.needs.run(installer);
    } catch (error) {
      // The page that asked for it gets no answer.
      void dialog.showMessageBox(failure);
      throw error;
    }
  }
}
