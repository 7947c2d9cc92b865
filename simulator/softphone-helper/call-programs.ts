/*
 * Plays the part of the call programs on a computer and talks for them over a local TCP
 * connection, one JSON message per line. `openLine` listens and hands each connecting socket to
 * `takeLine`, which feeds incoming lines to `hear`; that records the message and looks up an
 * answer by its type. Whatever goes out passes through `say`, which bends it to the current
 * `manner` and queues it on one promise chain, so that lines never mix. Methods that alter the
 * state call `changed` afterwards.
 */
import { once } from 'node:events';
import { type AddressInfo, createServer, type Socket } from 'node:net';
import { createInterface } from 'node:readline';
import { setTimeout as wait } from 'node:timers/promises';
import { changed } from '../controls';
import installed from './call-programs.json';

interface Message {
  type: string;
  [more: string]: unknown;
}

/** How the helper behaves. */
export type Manner =
  | 'well'
  /** It answers nothing. */
  | 'silent'
  /** Its lines come in pieces. */
  | 'stammering'
  /** It goes on when it is asked to stop. */
  | 'stubborn';

/** The call programs of this computer, and what the helper is told about them. */
export class CallPrograms {
  /**
   * A copy of its own, because `start` and `uninstall` alter the list and the imported JSON is
   * shared by whoever imports it.
   */
  readonly programs = structuredClone(installed);
  readonly heard: Message[] = [];
  manner: Manner = 'well';
  /**
   * Undefined while no helper is connected; what is said then is dropped and not kept for the next
   * run.
   */
  private helper?: Socket;
  /**
   * The end of the queue of outgoing lines; each `say` hangs its writing behind it.
   */
  private lastWord = Promise.resolve();

  /**
   * Keyed by the `type` of the incoming message; a type without an entry is recorded but gets no
   * answer.
   */
  private readonly answers: Record<string, () => void> = {
    Start: () => {
      this.say({ type: 'Start' });
      for (const { id } of this.programs) this.report(id);
    },
    RequestActiveSoftphoneIntegrations: () => {
      const softphoneIntegrations = this.programs.map(({ id, name, microsoft }) => ({ id, name, microsoft }));
      this.say({ type: 'ActiveSoftphoneIntegrationsResponse', softphoneIntegrations });
    },
    Stop: () => {
      if (this.manner === 'stubborn') return;
      this.say({ type: 'Stop' });
      // Waits for the lines queued so far, the `Stop` just said among them, and closes the
      // connection only then. A silent helper queues no `Stop`, yet its connection is closed as
      // well.
      void this.lastWord.then(() => this.helper?.end());
    },
  };

  get isHelperRunning(): boolean {
    return this.helper !== undefined;
  }

  /** A new run of the helper. */
  takeLine(helper: Socket): void {
    this.helper = helper;
    // Without a listener, an `error` event of the socket would be thrown as an exception; the
    // `close` that follows does the clearing.
    helper.on('error', () => undefined); // it died
    helper.on('close', () => {
      // A new run may have connected before the old socket closes; the late `close` must not wipe
      // out the new one.
      if (this.helper === helper) this.helper = undefined;
      changed();
    });
    createInterface(helper).on('line', (line) => this.hear(JSON.parse(line) as Message));
    changed();
  }

  /**
   * Resets the connection instead of ending it in order. `helper` is cleared later, by the `close`
   * listener.
   */
  breakLine(): void {
    this.helper?.resetAndDestroy();
  }

  start(id: string, isRunning = true): void {
    for (const program of this.programs) if (program.id === id) program.isRunning = isRunning;
    this.report(id);
    changed();
  }

  uninstall(id: string): void {
    const at = this.programs.findIndex((program) => program.id === id);
    const [gone] = this.programs.splice(at, 1);
    // Written out here because `report` looks the program up in the list, where it is no longer
    // found.
    this.say({
      type: 'StatusUpdateEvent',
      softphoneIntegrationId: id,
      softphoneName: gone.name,
      connected: false,
    });
    changed();
  }

  /**
   * A text goes out as it stands, so it need not be JSON; an object is serialised. The manner is
   * read when this is called, so a later change does not touch lines that are already queued.
   */
  say(message: Message | string): void {
    if (this.manner === 'silent') return;
    const line = typeof message === 'string' ? message : JSON.stringify(message);
    // Splits behind each colon and comma and keeps them: `{"type":"Stop"}` becomes `{"type":` and
    // `"Stop"}`.
    const pieces = this.manner === 'stammering' ? line.split(/(?<=[:,])/) : [line];
    this.lastWord = this.lastWord.then(async () => {
      for (const piece of pieces) {
        this.helper?.write(piece);
        // The pause lets the pieces travel apart, so that the reader has to join them up to the
        // line break.
        if (pieces.length > 1) await wait(2);
      }
      this.helper?.write('\n');
    });
  }

  /**
   * Tells the present state of one program; an unknown id is passed over in silence.
   */
  private report(id: string): void {
    const program = this.programs.find((one) => one.id === id);
    if (!program) return;
    const { name, isRunning } = program;
    this.say({
      type: 'StatusUpdateEvent',
      softphoneIntegrationId: id,
      softphoneName: name,
      connected: isRunning,
    });
  }

  private hear(message: Message): void {
    this.heard.push(message);
    this.answers[message.type]?.();
    changed();
  }
}

/** Opens the line that the helper calls on. */
export async function openLine(callPrograms: CallPrograms) {
  // Port 0 lets the system pick a free port, and the address keeps the server reachable from this
  // computer only.
  const server = createServer((helper) => callPrograms.takeLine(helper)).listen(0, '127.0.0.1');
  // The address, and with it the port, is known only once the server listens.
  await once(server, 'listening');
  return {
    port: (server.address() as AddressInfo).port,
    close(): void {
      // The server finishes closing only when its connections are gone, so the helper's is broken
      // off first.
      callPrograms.breakLine();
      server.close();
    },
  };
}
