import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { sep } from 'node:path';
import { text } from 'node:stream/consumers';
import type { Duplex } from 'node:stream';
import { WebSocketServer, type WebSocket } from 'ws';
import { command } from '../../controls';
import { app } from '../electron/app';
import { WebContents } from '../electron/web-contents';
import { program } from '../program';
import { read } from '../wire/copy';
import type { FromPage } from '../wire/messages';
import { listCameras, showCamera } from './camera-line';
import { desktopHtml } from './desktop-html';
import { attachDesktop } from './desktop-line';
import { isPicture, refuse, sendFile, sendPage, sendText } from './files';
import { Gate } from './gate';
import { storePickedFile } from './picked-files';

/** Shows the desktop to a browser on this computer; answers the address to open. */
export async function listen(port: number): Promise<string> {
  const gate = new Gate();
  const sockets = new WebSocketServer({ noServer: true });
  const server = createServer((request, response) => {
    if (!gate.admits(request)) return refuse(response, 403);
    response.setHeader('set-cookie', gate.cookie);
    respond(request, response).catch((error: unknown) => {
      console.error(error);
      response.destroy();
    });
  });
  server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    const attach = gate.admits(request) && lineFor(urlOf(request).pathname);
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

const urlOf = (request: IncomingMessage): URL => new URL(request.url ?? '/', 'http://desktop');

type Answer = (request: IncomingMessage, response: ServerResponse, path: string) => Promise<void> | void;

const pages: Record<string, Answer> = {
  '': (_request, response) => sendText(response, desktopHtml, '.html'),
  cameras: (_request, response) => sendText(response, JSON.stringify(listCameras()), '.json'),
  desktop: (request, response, path) => sendFile(request, response, program.desktopPage, path),
  preload: (_request, response, path) => sendPreload(response, parseInt(path)),
  renderer(request, response, path) {
    const page = Number(urlOf(request).searchParams.get('page'));
    if (page) return sendPage(response, program.renderer, path, page);
    return sendFile(request, response, program.renderer, path);
  },
};

const orders: Record<string, Answer> = {
  async simulator(request, response, path) {
    const [part, name] = path.split('/');
    try {
      const args = JSON.parse((await text(request)) || '[]') as unknown[];
      sendText(response, JSON.stringify(await command(part, name, args)) ?? '', '.json');
    } catch (error) {
      response.writeHead(500, { 'content-type': 'text/plain' }).end((error as Error).message);
    }
  },
  async picked(request, response, path) {
    sendText(response, await storePickedFile(request, path), '.txt');
  },
};

async function respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
  const pathname = decodeURIComponent(urlOf(request).pathname);
  const [, area, path = ''] = /^\/([^/]*)\/?(.*)$/.exec(pathname) ?? [];
  const answers = request.method === 'POST' ? orders : pages;
  if (Object.hasOwn(answers, area)) return answers[area](request, response, path);
  return sendPicture(request, response, pathname);
}

/** In Electron a page on disk shows other files by their paths; here those of the program and its data. */
function sendPicture(request: IncomingMessage, response: ServerResponse, path: string): Promise<void> | void {
  const folders = [program.root, app.getPath('appData'), app.getPath('temp')];
  const folder = folders.find((one) => path.startsWith(one + sep));
  if (!folder || !isPicture(path)) return refuse(response, 404);
  return sendFile(request, response, folder, path.slice(folder.length));
}

/** The preload script in a function of its own, so that the page sees only what it exposes. */
async function sendPreload(response: ServerResponse, page: number): Promise<void> {
  const file = WebContents.fromId(page)?.preferences.preload;
  const code = file ? await readFile(file, 'utf8') : '';
  sendText(response, `startPreload(function (require, exports, module, process) {${code}\n});`, '.js');
}

/** The pages' connections: the desktop's own, one for each window, and one for each camera that a page shows. */
function lineFor(path: string): ((socket: WebSocket) => void) | undefined {
  if (path === '/desktop') return attachDesktop;
  const [, camera] = /^\/camera\/(.+)$/.exec(path) ?? [];
  if (camera) return (socket) => showCamera(socket, decodeURIComponent(camera));
  const page = WebContents.fromId(Number(/^\/page\/(\d+)$/.exec(path)?.[1]));
  return page && ((socket) => attachPage(socket, page));
}

function attachPage(socket: WebSocket, page: WebContents): void {
  page.connect(socket);
  socket.on('message', (data: Buffer) => {
    try {
      page.hear(read(data.toString()) as FromPage);
    } catch (error) {
      // A listener's mistake is the program's to hear of, and must not break the connection.
      setImmediate(() => {
        throw error;
      });
    }
  });
  socket.on('close', () => page.disconnect(socket));
}
