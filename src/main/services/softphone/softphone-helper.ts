import { EOL } from 'node:os';
import { type Clock, systemClock } from '../../helpers/time';
import { type LineProcess, startLineProcess } from '../../helpers/line-process';
import { type LoggingService } from '../logging/logging.service';

const SOURCE = 'softphone.service';

/** The program needs a moment before it listens. */
const START_DELAY_MS = 5_000;
const STOP_LIMIT_MS = 1_000;

/** What the program can be told, and how it expects the line to end. */
const lineEnds = {
  Start: '\r\n',
  RequestActiveSoftphoneIntegrations: EOL,
  SetPresence: '\r\n',
  SetPreferredSoftphone: EOL,
  Stop: '\r\n',
};

type Values = Readonly<Record<string, string | boolean>>;

/** A message of the program: one JSON object on a line. */
export interface HelperMessage {
  readonly type?: string;
  readonly [more: string]: unknown;
}

/**
 * The program that speaks with the call programs of this computer. It is started when it is needed, and again when it
 * has died: a message that finds it dead is lost, so whoever sends it tells everything anew to each new run.
 */
export class SoftphoneHelper {
  /** Whether this run of the program has been told the settings. */
  isInformed = false;

  private program?: Promise<LineProcess>;
  private isStopping = false;
  private onStopped = () => {};

  constructor(
    private readonly path: string,
    private readonly onMessage: (message: HelperMessage) => void,
    private readonly logging: Pick<LoggingService, 'info' | 'warn' | 'error'>,
    private readonly clock: Clock = systemClock,
  ) {}

  start(): void {
    if (this.program || this.isStopping) return;
    this.isInformed = false;
    const program = startLineProcess(this.path, [], (line) => this.hear(line));
    this.program = program;
    program.then(
      ({ ended }) => {
        const greet = this.clock.after(START_DELAY_MS, () => this.send('Start'));
        void ended.then((code) => {
          greet();
          this.lose(program, `ended with ${code}`);
        });
      },
      (error) => {
        this.logging.error(SOURCE, `Unable to access softphone integrator app at ${this.path}`, error);
        this.program = undefined;
      },
    );
  }

  send(type: keyof typeof lineEnds, values: Values = {}): void {
    const { program } = this;
    if (!program) return this.start();
    const members = Object.entries({ type, ...values });
    this.logging.info(SOURCE, 'sending message', members.map((member) => member.join(': ')).join(', '));
    const json = members.map(([name, value]) => `"${name}": ${JSON.stringify(value)}`).join(', ');
    program.then(
      (running) =>
        running.write(`{ ${json} }${lineEnds[type]}`).catch((error) => {
          running.kill();
          this.lose(program, error);
        }),
      () => undefined, // the failed start is known
    );
  }

  /** For the end of this program: it doesn't start again. */
  async stop(): Promise<void> {
    this.isStopping = true;
    const running = await this.program?.catch(() => undefined);
    if (!running) return;
    const isInTime = await new Promise<boolean>((resolve) => {
      const callOff = this.clock.after(STOP_LIMIT_MS, () => resolve(false));
      this.onStopped = () => {
        callOff();
        resolve(true);
      };
      void running.ended.then(this.onStopped);
      this.send('Stop');
    });
    if (!isInTime)
      this.logging.error(
        SOURCE,
        'Softphone application did not exit gracefully',
        new Error(`No answer within ${STOP_LIMIT_MS} ms`),
      );
  }

  private hear(line: string): void {
    this.logging.info(SOURCE, 'received message', line);
    const message = this.parse(line);
    if (message?.type === 'Start') this.send('RequestActiveSoftphoneIntegrations');
    else if (message?.type === 'Stop') this.onStopped();
    else if (message) this.onMessage(message);
  }

  private parse(line: string): HelperMessage | undefined {
    try {
      return Object(JSON.parse(line)) as HelperMessage;
    } catch (error) {
      this.logging.error(SOURCE, 'Error parsing item received from softphone app', error);
      return undefined;
    }
  }

  private lose(program: Promise<LineProcess>, reason: unknown): void {
    if (this.program !== program) return;
    this.program = undefined;
    if (!this.isStopping) this.logging.warn(SOURCE, 'the softphone integrator app is gone', reason);
  }
}
