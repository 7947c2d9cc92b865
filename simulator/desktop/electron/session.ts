import type * as Electron from 'electron';
import { needsReady } from './app';
import { record } from './record';

type Simulated =
  'setPermissionCheckHandler' | 'setPermissionRequestHandler' | 'setProxy' | 'setSpellCheckerLanguages';

type Handler = (request: Request) => Response | Promise<Response>;

/** Answers the pages of one session on the program's own schemes. */
class SessionProtocol {
  private readonly handlers = new Map<string, Handler>();

  handle(scheme: string, handler: Handler): void {
    if (this.handlers.has(scheme)) throw new Error(`Failed to register protocol: ${scheme}`);
    this.handlers.set(scheme, handler);
  }

  /** Nothing on a scheme that the program doesn't answer in this session. */
  async ask(url: string): Promise<Response | undefined> {
    return this.handlers.get(new URL(url).protocol.slice(0, -1))?.(new Request(url));
  }
}

/** The browser brings its own permissions and network: what the program asks of them is only recorded. */
class Session implements Pick<Electron.Session, Simulated> {
  readonly protocol = new SessionProtocol();

  setPermissionCheckHandler = (): void => record('session.setPermissionCheckHandler');
  setPermissionRequestHandler = (): void => record('session.setPermissionRequestHandler');
  setProxy = async (config: Electron.ProxyConfig): Promise<void> => record('session.setProxy', config);
  setSpellCheckerLanguages = (languages: string[]): void =>
    record('session.setSpellCheckerLanguages', languages);
}

const sessions = new Map<string, Session>();

export const session = {
  get defaultSession() {
    return session.fromPartition('');
  },
  fromPartition(partition: string): Session {
    needsReady('session');
    const found = sessions.get(partition) ?? new Session();
    sessions.set(partition, found);
    return found;
  },
};
