import { createReadStream } from 'node:fs';
import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join } from 'node:path';
import { isInside } from '../program';

const types: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpeg': 'image/jpeg',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.webm': 'video/webm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

const typeOf = (file: string): string => types[extname(file).toLowerCase()] ?? 'application/octet-stream';

/** Pages of the program show pictures by their paths on this computer. */
export const isPicture = (path: string): boolean => /^(image|audio|video)\//.test(typeOf(path));

/** A file below the folder; the browser keeps it and asks whether it is still the same. */
export async function sendFile(
  request: IncomingMessage,
  response: ServerResponse,
  folder: string,
  path: string,
): Promise<void> {
  const file = join(folder, path);
  const status = isInside(folder, file) ? await stat(file).catch(() => undefined) : undefined;
  if (!status?.isFile()) return refuse(response, 404);
  const etag = `"${status.size}-${status.mtimeMs}"`;
  const headers = { etag, 'cache-control': 'private, no-cache' };
  if (request.headers['if-none-match'] === etag) {
    response.writeHead(304, headers).end();
    return;
  }
  response.writeHead(200, { ...headers, 'content-type': typeOf(file), 'content-length': status.size });
  createReadStream(file).pipe(response);
}

/** A page of the program with the window bridge in front of its own scripts. */
export async function sendPage(
  response: ServerResponse,
  folder: string,
  path: string,
  page: number,
): Promise<void> {
  const file = join(folder, path);
  const html = isInside(folder, file) ? await readFile(file, 'utf8').catch(() => undefined) : undefined;
  if (html === undefined) return refuse(response, 404);
  const bridge =
    `<script src="/desktop/main.js" data-page="${page}"></script>` +
    `<script src="/preload/${page}.js"></script>`;
  sendText(
    response,
    html.replace(/<head[^>]*>/i, (head) => head + bridge),
    '.html',
  );
}

export function sendText(response: ServerResponse, text: string, extension: string): void {
  response.writeHead(200, { 'content-type': types[extension], 'cache-control': 'no-store' }).end(text);
}

export function refuse(response: ServerResponse, status: 403 | 404): void {
  response.writeHead(status).end();
}
