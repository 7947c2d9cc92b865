import { readFile, stat } from 'node:fs/promises';
import { extname } from 'node:path';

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
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

/** A file of this computer as a browser gets it: with its type, and a mark by which it is known again. */
export async function localFile(path: string): Promise<Response> {
  const [body, { size, mtimeMs }] = await Promise.all([readFile(path), stat(path)]);
  const headers = {
    'content-type': types[extname(path).toLowerCase()] ?? 'application/octet-stream',
    'cache-control': 'private, no-cache',
    etag: `"${size}-${mtimeMs}"`,
  };
  return new Response(new Uint8Array(body), { headers });
}
