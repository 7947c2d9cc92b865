import { createWriteStream, rmSync } from 'node:fs';
import { mkdtemp } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { app } from '../electron/app';

/** Copies a file that was picked in a page to where the program can read it, until the program ends. */
export async function storePickedFile(request: IncomingMessage, name: string): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'picked-'));
  app.once('quit', () => rmSync(folder, { recursive: true, force: true }));
  const path = join(folder, basename(name));
  await pipeline(request, createWriteStream(path));
  return path;
}
