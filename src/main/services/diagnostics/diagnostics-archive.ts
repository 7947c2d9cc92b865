import { randomUUID } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { open, readdir, stat } from 'node:fs/promises';
import { basename, join, relative, sep } from 'node:path';
import { addAbortSignal, Readable } from 'node:stream';
import { finished, pipeline } from 'node:stream/promises';
import { ZipFile } from 'yazl';
import { cleanUp, isMissing, move } from '../../helpers/file-helpers';

interface DiagnosticsArchiveOptions {
  /** How many entries have been written, of how many so far. */
  onProgress(processed: number, total: number): void;
  /** What can't be read is left out. */
  onWarning(path: string, error: unknown): void;
}

/** Which files of a folder. */
export interface FileSelection {
  readonly names: RegExp;
  /** Also those of the folders in it. */
  readonly isDeep?: boolean;
}

interface Content {
  readonly stream: Readable;
  readonly mtime?: Date;
}

/**
 * A zip file in the making. It lies beside its place until it is whole, so that an earlier one stays if it never gets
 * there. Entries are written in the background, in the order in which they were added.
 */
export class DiagnosticsArchive {
  isCanceled = false;

  private readonly zip = new ZipFile();
  private readonly end = new AbortController();
  private readonly part: string;
  private readonly saved: Promise<void>;
  private lastEntry: Promise<void> = Promise.resolve();
  private total = 0;
  private processed = 0;

  constructor(
    private readonly fileName: string,
    private readonly options: DiagnosticsArchiveOptions,
  ) {
    this.part = `${fileName}.${randomUUID()}.part`;
    this.zip.on('error', this.giveUp);
    this.saved = pipeline(this.zip.outputStream, createWriteStream(this.part), { signal: this.end.signal });
    this.saved.catch(this.giveUp);
  }

  /** Cancelled or broken: nothing can be added any more. */
  get isOver(): boolean {
    return this.end.signal.aborted;
  }

  AddStringAsFile(text: string, name: string): Promise<void> {
    return this.add(name, async () => ({ stream: Readable.from(Buffer.from(text)) }));
  }

  /** Done when the file has been read. */
  addFileToDirectory(file: string, folder: string): Promise<void> {
    return this.add(`${folder}/${basename(file)}`, () => read(file));
  }

  /** The files keep their places below the root. A root that isn't there has none. */
  async addFilesToDirectory(root: string, selection: FileSelection, folder: string): Promise<void> {
    const names = await select(root, selection).catch((error: unknown) => {
      if (!isMissing(error)) this.options.onWarning(root, error);
      return [];
    });
    for (const name of names) void this.add(`${folder}/${name}`, () => read(join(root, name)));
  }

  /** Does the work, but fails as soon as the archive can't be finished any more. */
  async during(work: Promise<void>): Promise<void> {
    await Promise.race([work, this.saved]);
  }

  /** Puts the archive in its place. */
  async finalize(): Promise<void> {
    await this.lastEntry;
    this.zip.end();
    await this.saved;
    this.end.signal.throwIfAborted();
    await move(this.part, this.fileName);
  }

  cancel(): void {
    this.isCanceled = true;
    this.giveUp(new Error('The archive was cancelled'));
  }

  /** Removes what there is of an archive that won't be finished. */
  async discard(): Promise<void> {
    this.giveUp(new Error('The archive was discarded'));
    await this.saved.catch(() => undefined);
    await cleanUp(this.part);
  }

  private readonly giveUp = (reason: unknown): void => this.end.abort(reason);

  private add(name: string, content: () => Promise<Content>): Promise<void> {
    this.total++;
    const entry = this.lastEntry.then(() => this.write(name, content));
    entry.catch(this.giveUp);
    return (this.lastEntry = entry);
  }

  private async write(name: string, open: () => Promise<Content>): Promise<void> {
    const { signal } = this.end;
    signal.throwIfAborted();
    const content = await open().catch((error: unknown) => this.options.onWarning(name, error));
    if (content) {
      const { stream, mtime } = content;
      this.zip.addReadStream(addAbortSignal(signal, stream), name, { mtime, compressionLevel: 9 });
      await finished(stream);
      this.processed++;
    } else {
      this.total--;
    }
    this.options.onProgress(this.processed, this.total);
  }
}

/** The file as it is now: a log grows while it is read. */
async function read(file: string): Promise<Content> {
  const stats = await stat(file);
  if (!stats.isFile()) throw new Error('This is no file');
  const handle = await open(file);
  return { stream: handle.createReadStream({ end: Math.max(stats.size - 1, 0) }), mtime: stats.mtime };
}

/** Paths below the root. What begins with a dot is hidden, and stays so. */
async function select(root: string, { names, isDeep = false }: FileSelection): Promise<string[]> {
  if (!root) return [];
  const entries = await readdir(root, { recursive: isDeep, withFileTypes: true });
  return entries
    .filter((entry) => entry.isFile() && names.test(entry.name))
    .map(({ parentPath, name }) => relative(root, join(parentPath, name)).split(sep).join('/'))
    .filter((path) => !/(^|\/)\./.test(path));
}
