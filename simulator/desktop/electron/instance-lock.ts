import { mkdirSync, renameSync, rmSync } from 'node:fs';
import { createServer, type Server, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createHash } from 'node:crypto';
import { Worker } from 'node:worker_threads';

export interface SecondStart {
  readonly argv: string[];
  readonly workingDirectory: string;
  readonly additionalData?: unknown;
}

/** Some systems cut longer socket paths. */
const longestPath = 100;
const answerRoom = 1024;

/**
 * The first instance listens on a socket beside the user's data; whoever finds somebody there is a later one. The
 * system ends the listening with the process, however that dies, so a socket that nobody answers is a leftover.
 */
export class InstanceLock {
  private server?: Server;

  constructor(
    private readonly folder: string,
    private readonly started: (start: SecondStart) => void,
    /** What the first instance tells a later one. */
    private readonly greeting: () => string,
  ) {}

  /** Answers the greeting of the instance that runs already, or nothing when this one is the first. */
  acquire(start: SecondStart): string | undefined {
    mkdirSync(this.folder, { recursive: true, mode: 0o700 });
    for (;;) {
      if (this.listen()) return undefined;
      const greeting = tell(this.path, start) ?? this.clearLeftover(start);
      if (greeting !== undefined) return greeting;
    }
  }

  get isHeld(): boolean {
    return this.server !== undefined;
  }

  release(): void {
    this.server?.close();
    this.server = undefined;
  }

  private get path(): string {
    const path = join(this.folder, 'Instance');
    if (path.length <= longestPath) return path;
    return join(tmpdir(), `${createHash('sha256').update(path).digest('hex').slice(0, 24)}.socket`);
  }

  private listen(): boolean {
    const server = createServer((socket) => this.hear(socket));
    server.on('error', () => undefined); // told by `listening`
    server.listen(this.path);
    if (!server.listening) return false;
    this.server = server.unref();
    return true;
  }

  /** Moved away first: another start may have taken the place since the leftover was found to be one. */
  private clearLeftover(start: SecondStart): string | undefined {
    const aside = `${this.path}.${process.pid}`;
    try {
      renameSync(this.path, aside);
    } catch {
      return undefined; // another start was faster
    }
    const greeting = tell(aside, start);
    if (greeting === undefined) rmSync(aside, { force: true });
    else renameSync(aside, this.path);
    return greeting;
  }

  private hear(socket: Socket): void {
    let text = '';
    socket.setEncoding('utf8').on('data', (piece: string) => {
      text += piece;
      if (!text.endsWith('\n')) return;
      socket.end(this.greeting());
      this.started(JSON.parse(text) as SecondStart);
    });
    socket.on('error', () => undefined); // the later instance may be gone already
  }
}

/**
 * The lock is asked for in one step, without waiting, so a second thread does the talking. Node connects to a socket
 * only asynchronously.
 */
const talker = `
  const { connect } = require('node:net');
  const { workerData: { path, message, shared } } = require('node:worker_threads');
  const [state, room] = [new Int32Array(shared, 0, 2), new Uint8Array(shared, 8)];
  const finish = (found, answer = '') => {
    state[1] = new TextEncoder().encodeInto(answer, room).written;
    Atomics.store(state, 0, found ? 1 : 2);
    Atomics.notify(state, 0);
  };
  let answer = '';
  const socket = connect(path, () => {
    socket.write(message);
    setTimeout(() => finish(true), 2000); // somebody is there, though busy
  });
  socket.on('data', (piece) => (answer += piece)).on('end', () => finish(true, answer)).on('error', () => finish(false));
`;

/** Tells the instance behind the socket of this start; answers its greeting, or nothing when nobody is there. */
function tell(path: string, start: SecondStart): string | undefined {
  const shared = new SharedArrayBuffer(8 + answerRoom);
  const state = new Int32Array(shared, 0, 2);
  const message = `${JSON.stringify(start)}\n`;
  const worker = new Worker(talker, { eval: true, workerData: { path, message, shared } });
  Atomics.wait(state, 0, 0, 5000);
  void worker.terminate();
  if (state[0] === 2) return undefined;
  return Buffer.from(new Uint8Array(shared, 8, state[1])).toString('utf8');
}
