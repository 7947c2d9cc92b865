import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import { localFile } from '../local-file';
import { isInside } from '../program';

/** The browser keeps what has a mark, and asks whether it is still the same. */
export async function send(
  request: IncomingMessage,
  response: ServerResponse,
  answer: Response,
): Promise<void> {
  const { headers, status } = answer;
  const isKnown = headers.has('etag') && headers.get('etag') === request.headers['if-none-match'];
  response.writeHead(isKnown ? 304 : status, Object.fromEntries(headers));
  response.end(isKnown ? undefined : new Uint8Array(await answer.arrayBuffer()));
}

/** A file below the folder. */
export async function sendFile(
  request: IncomingMessage,
  response: ServerResponse,
  folder: string,
  path: string,
): Promise<void> {
  const file = join(folder, path);
  const answer = isInside(folder, file) ? await localFile(file).catch(() => undefined) : undefined;
  if (answer) return send(request, response, answer);
  refuse(response, 404);
}

/** A page of the program, as the program has answered it, with the window bridge in front of its own scripts. */
export async function sendPage(response: ServerResponse, answer: Response, page: number): Promise<void> {
  const html = await answer.text();
  const bridge =
    `<script src="/desktop/main.js" data-page="${page}"></script>` +
    `<script src="/preload/${page}.js"></script>`;
  response.writeHead(200, { ...Object.fromEntries(answer.headers), 'cache-control': 'no-store' });
  response.end(html.replace(/<head[^>]*>/i, (head) => head + bridge));
}

export function sendText(response: ServerResponse, text: string, type: string): void {
  response.writeHead(200, { 'content-type': type, 'cache-control': 'no-store' }).end(text);
}

export function refuse(response: ServerResponse, status: 403 | 404): void {
  response.writeHead(status).end();
}
