/*
 * Serves the simulated desktop over HTTP and WebSocket on the loopback address. Each request
 * passes the gate first; then its method selects a table, POST the orders and everything else the
 * pages, and the first part of its path selects the entry. Upgrades pass the same gate, and their
 * path decides whether the socket serves the desktop, a camera or a window's page. Windows are
 * found by the id in the path, and what a page asks for on the program's own scheme is answered by
 * the protocol of its session.
 */
import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import type { Duplex } from 'node:stream';
import { WebSocketServer, type WebSocket } from 'ws';
import { command } from '../../controls';
import { originOf, WebContents } from '../electron/web-contents';
import { program } from '../program';
import { programUrl } from '../wire/addresses';
import { read } from '../wire/copy';
import type { FromPage } from '../wire/messages';
import { listCameras, showCamera } from './camera-line';
import { desktopHtml } from './desktop-html';
import { attachDesktop } from './desktop-line';
import { refuse, send, sendFile, sendPage, sendText } from './files';
import { Gate } from './gate';
import { storePickedFile } from './picked-files';

/** Shows the desktop to a browser on this computer; answers the address to open. */
export async function listen(port: number): Promise<string> {
  const gate = new Gate();
  const sockets = new WebSocketServer({ noServer: true });
  const server = createServer((request, response) => {
    if (!gate.admits(request)) return refuse(response, 403);
    // Set before the answer begins, as headers cannot be added once they are sent. With it the
    // browser's later GET requests pass without the key in their address.
    response.setHeader('set-cookie', gate.cookie);
    respond(request, response).catch((error: unknown) => {
      console.error(error);
      // The answer may be half sent by now, so no status can report the error; cutting the
      // connection ends the wait.
      response.destroy();
    });
  });
  server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    // The gate takes no cookie for an upgrade, so a socket's address must carry the key itself.
    const attach = gate.admits(request) && lineFor(urlOf(request).pathname);
    // An upgrade comes with a bare socket and no response object, so the refusal is written out by
    // hand. An unknown path gets the same 403 as a missing key.
    if (!attach) return void socket.end('HTTP/1.1 403 Forbidden\r\n\r\n');
    sockets.handleUpgrade(request, socket, head, attach);
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  // With port 0 the system picks one, known only after listening. The gate compares Host with it
  // and builds the address from it, so this comes before the address is read.
  gate.open((server.address() as AddressInfo).port);
  return gate.address;
}

/**
 * A request's URL is just a path and query; the host here merely makes it complete enough to
 * parse.
 */
const urlOf = (request: IncomingMessage): URL => new URL(request.url ?? '/', 'http://desktop');

const types = {
  html: 'text/html; charset=utf-8',
  json: 'application/json',
  script: 'text/javascript; charset=utf-8',
  text: 'text/plain; charset=utf-8',
};

type Answer = (request: IncomingMessage, response: ServerResponse, path: string) => Promise<void> | void;

const pages: Record<string, Answer> = {
  '': (_request, response) => sendText(response, desktopHtml, types.html),
  cameras: (_request, response) => sendText(response, JSON.stringify(listCameras()), types.json),
  desktop: (request, response, path) => sendFile(request, response, program.desktopPage, path),
  icon: (request, response) =>
    sendFile(request, response, program.root, 'dist/main/assets/icons/app-icon.png'),
  preload: (_request, response, path) => sendPreload(response, parseInt(path)),
  // `parseInt` stops at the first character that is no digit: `1/program/pages/` gives window 1.
  window: (request, response, path) => answerPage(request, response, WebContents.fromId(parseInt(path))),
};

const orders: Record<string, Answer> = {
  async simulator(request, response, path) {
    const [part, name] = path.split('/');
    try {
      // An empty body stands for a command without arguments.
      const args = JSON.parse((await text(request)) || '[]') as unknown[];
      // A command without a result makes `JSON.stringify` give undefined, which is sent as an
      // empty body.
      sendText(response, JSON.stringify(await command(part, name, args)) ?? '', types.json);
    } catch (error) {
      response.writeHead(500, { 'content-type': 'text/plain' }).end((error as Error).message);
    }
  },
  async picked(request, response, path) {
    sendText(response, await storePickedFile(request, path), types.text);
  },
};

async function respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
  // For `/window/1/program/pages/` the area is `window` and the path `1/program/pages/`. A
  // malformed escape throws here, and `listen` then cuts the connection.
  const pathname = decodeURIComponent(urlOf(request).pathname);
  const [, area, path = ''] = /^\/([^/]*)\/?(.*)$/.exec(pathname) ?? [];
  const answers = request.method === 'POST' ? orders : pages;
  // Own keys only, so that an area such as `constructor` is not looked up on the prototype.
  if (Object.hasOwn(answers, area)) return answers[area](request, response, path);
  return refuse(response, 404);
}

/** What the program answers to a window's page on its own scheme. */
async function answerPage(
  request: IncomingMessage,
  response: ServerResponse,
  page: WebContents | undefined,
): Promise<void> {
  const { href } = urlOf(request);
  const url = programUrl(href, href);
  const shown = request.headers['sec-fetch-dest'];
  // Another origin's files can be looked at, not read.
  if (!page || (originOf(url) !== page.mainFrame.origin && shown !== 'image')) return refuse(response, 403);
  const answer = (await page.session.protocol.ask(url)) ?? new Response(null, { status: 404 });
  // A document for a frame goes through `sendPage`, with the window's id; scripts, styles and
  // pictures go out as they are. If the document failed, the window is told before the answer is
  // sent.
  if (shown !== 'iframe') return send(request, response, answer);
  if (answer.ok) return sendPage(response, answer, page.id);
  page.showNothing(url, answer.status);
  return send(request, response, answer);
}

/** The preload script in a function of its own, so that the page sees only what it exposes. */
async function sendPreload(response: ServerResponse, page: number): Promise<void> {
  const file = WebContents.fromId(page)?.preferences.preload;
  const code = file ? await readFile(file, 'utf8') : '';
  // The line break before the closing brace keeps a comment at the end of the script from
  // swallowing it. Without a preload script the function is still passed on, with an empty body.
  sendText(
    response,
    `globalThis.startPreload?.(function (require, exports, module, process) {${code}\n});`,
    types.script,
  );
}

/** The pages' connections: the desktop's own, one for each window, and one for each camera that a page shows. */
function lineFor(path: string): ((socket: WebSocket) => void) | undefined {
  if (path === '/desktop') return attachDesktop;
  const [, camera] = /^\/camera\/(.+)$/.exec(path) ?? [];
  if (camera) return (socket) => showCamera(socket, decodeURIComponent(camera));
  // `/page/3` gives window 3, any other form gives NaN. Where no window is found the result is
  // undefined, which the upgrade handler turns into a refusal.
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
        // Thrown in a turn of its own, outside the socket's handler, it surfaces as an uncaught
        // exception of the process.
        throw error;
      });
    }
  });
  socket.on('close', () => page.disconnect(socket));
}
