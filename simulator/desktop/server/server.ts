import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { WebSocketServer, type WebSocket } from 'ws';
import { command } from '../../controls';
import { WebContents } from '../electron/web-contents';
import { program } from '../program';
import { read } from '../wire/copy';
import type { FromPage } from '../wire/messages';
import { attachDesktop } from './desktop-line';
import { desktopHtml } from './desktop-html';
import { notFound, sendFile, sendPage, sendText } from './files';
import { Gate } from './gate';

/** Shows the desktop to a browser on this computer; answers the address to open. */
export async function listen(port: number): Promise<string> {
  const gate = new Gate();
  const sockets = new WebSocketServer({ noServer: true });
  const server = createServer((request, response) => {
    if (!gate.admits(request)) return void response.writeHead(403).end();
    respond(request, response, gate).catch((error: unknown) => {
      console.error(error);
      response.destroy();
    });
  });
  server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    const attach = gate.admits(request) && lineFor(pathOf(request));
    if (!attach) return void socket.end('HTTP/1.1 403 Forbidden\r\n\r\n');
    sockets.handleUpgrade(request, socket, head, attach);
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  gate.open((server.address() as AddressInfo).port);
  return gate.address;
}

const pathOf = (request: IncomingMessage): string => new URL(request.url ?? '/', 'http://desktop').pathname;

async function respond(request: IncomingMessage, response: ServerResponse, gate: Gate): Promise<void> {
  const { pathname, searchParams } = new URL(request.url ?? '/', 'http://desktop');
  const [, area, ...rest] = decodeURIComponent(pathname).split('/');
  const path = rest.join('/');
  if (request.method === 'POST') {
    if (area === 'simulator') return runCommand(request, response, rest[0], rest[1]);
    return notFound(response);
  }
  if (pathname === '/') {
    response.setHeader('set-cookie', gate.cookie);
    return sendText(response, desktopHtml, '.html');
  }
  if (area === 'desktop') return sendFile(request, response, program.desktopPage, path);
  if (area === 'preload') return sendPreload(response, parseInt(path));
  if (area !== 'renderer') return notFound(response);
  const page = searchParams.get('page');
  return page
    ? sendPage(response, program.renderer, path, page)
    : sendFile(request, response, program.renderer, path);
}

/** The preload script in a function of its own, so that the page sees only what it exposes. */
async function sendPreload(response: ServerResponse, page: number): Promise<void> {
  const file = WebContents.fromId(page)?.preferences.preload;
  const code = file ? await readFile(file, 'utf8') : '';
  sendText(response, `startPreload(function (require, exports, module, process) {${code}\n});`, '.js');
}

async function runCommand(
  request: IncomingMessage,
  response: ServerResponse,
  part: string,
  name: string,
): Promise<void> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  try {
    const args = JSON.parse(Buffer.concat(chunks).toString() || '[]') as unknown[];
    const result = await command(part, name, args);
    sendText(response, JSON.stringify(result) ?? '', '.json');
  } catch (error) {
    response.writeHead(500, { 'content-type': 'text/plain' }).end((error as Error).message);
  }
}

/** The pages' connections: the desktop's own, and one for each window. */
function lineFor(path: string): ((socket: WebSocket) => void) | undefined {
  if (path === '/desktop') return attachDesktop;
  const page = WebContents.fromId(Number(/^\/page\/(\d+)$/.exec(path)?.[1]));
  return page && ((socket) => attachPage(socket, page));
}

function attachPage(socket: WebSocket, page: WebContents): void {
  page.connect(socket);
  socket.on('message', (data: Buffer) => page.hear(read(data.toString()) as FromPage));
  socket.on('close', () => page.disconnect(socket));
}
