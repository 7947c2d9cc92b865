import { existsSync, mkdirSync, rmSync, statSync } from 'node:fs';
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

/** Windows has named pipes in place of socket files. They can't be looked up like a file, nor left behind. */
const isPipe = process.platform === 'win32';

/** Some systems cut longer socket paths. */
const longestPath = 100;
const answerRoom = 1024;

/** Longer than any start takes to find out whether it is the first. */
const longestTurnMs = 10_000;
const turnCheckMs = 20;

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

  /**
   * Answers the greeting of the instance that runs already, or nothing when this one is the first. Throws when this
   * user may not write to the folder or the socket.
   */
  acquire(start: SecondStart): string | undefined {
    mkdirSync(this.folder, { recursive: true, mode: 0o700 });
    return inTurn(join(this.folder, 'Instance.turn'), () => {
      const greeting = isPipe || existsSync(this.path) ? tell(this.path, start) : undefined;
      if (greeting === undefined) this.listen();
      return greeting;
    });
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
    if (path.length <= longestPath && !isPipe) return path;
    const name = createHash('sha256').update(path).digest('hex').slice(0, 24);
    return isPipe ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.socket`);
  }

  private listen(): void {
    rmSync(this.path, { force: true });
    const server = createServer((socket) => this.hear(socket));
    server.on('error', () => undefined); // told by `listening`
    server.listen(this.path).unref();
    if (!server.listening) throw new Error(`Can't listen on ${this.path}`);
    this.server = server;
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
 * Starts look for a leftover and take its place one after another: otherwise one clears away what another has just put
 * there. Only one can make the directory `turn`. A start that was killed in its turn leaves it behind.
 */
function inTurn<T>(turn: string, work: () => T): T {
  const pause = new Int32Array(new SharedArrayBuffer(4));
  while (!isMade(turn)) {
    const made = statSync(turn, { throwIfNoEntry: false })?.mtimeMs ?? Infinity;
    if (Date.now() - made > longestTurnMs) rmSync(turn, { recursive: true, force: true });
    else Atomics.wait(pause, 0, 0, turnCheckMs);
  }
  try {
    return work();
  } finally {
    rmSync(turn, { recursive: true, force: true });
  }
}

function isMade(directory: string): boolean {
  try {
    mkdirSync(directory);
    return true;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false;
    throw error;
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
  socket.on('data', (piece) => (answer += piece)).on('end', () => finish(true, answer)).on('error', ({ code }) => finish(false, code));
`;

/** Tells the instance behind the socket of this start; answers its greeting, or nothing when nobody is there. */
function tell(path: string, start: SecondStart): string | undefined {
  const shared = new SharedArrayBuffer(8 + answerRoom);
  const state = new Int32Array(shared, 0, 2);
  const message = `${JSON.stringify(start)}\n`;
  const worker = new Worker(talker, { eval: true, workerData: { path, message, shared } });
  Atomics.wait(state, 0, 0, 5000);
  void worker.terminate();
  const answer = Buffer.from(new Uint8Array(shared, 8, state[1])).toString('utf8');
  if (state[0] !== 2) return answer;
  // Another user's instance may be running there.
  if (answer === 'EACCES') throw Object.assign(new Error(`${answer}: ${path}`), { code: answer, path });
  return undefined;
}
