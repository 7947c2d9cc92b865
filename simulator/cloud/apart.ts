import { fork } from 'node:child_process';
import { once } from 'node:events';
import { type AddressInfo, createServer, type Server } from 'node:net';
import { changed, type PanelRow, registerPart, type SimulatorPart } from '../controls';

/** What the two processes tell each other. */
export type ToCloud = { address: string } | { id: number; name: string; args: unknown[] };
export type FromCloud = { panel: PanelRow[] } | { id: number; value?: unknown; failure?: string };

/**
 * Runs the cloud in a process of its own, as it is elsewhere in real life: its work costs the program neither time nor
 * memory. The address is known at once. Questions that come once `start` is done wait until the cloud answers; earlier
 * ones can get lost on Windows.
 */
export async function openCloudApart(file: string): Promise<{ address: string; start(): Promise<void> }> {
  const door = createServer();
  await once(door.listen(0, '127.0.0.1'), 'listening');
  const address = `http://127.0.0.1:${(door.address() as AddressInfo).port}`;
  return { address, start: () => start(file, address, door) };
}

async function start(file: string, address: string, door: Server): Promise<void> {
  const cloud = fork(file, { serialization: 'advanced' });
  const isHandedOver = new Promise<void>((resolve) => {
    cloud.send({ address } satisfies ToCloud, door, () => door.close(() => resolve()));
  });
  cloud.unref();
  cloud.channel?.unref();

  let panel: PanelRow[] = [];
  let lastId = 0;
  const asked = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>();
  cloud.on('message', (message: FromCloud) => {
    if ('panel' in message) {
      panel = message.panel;
      return changed();
    }
    const question = asked.get(message.id);
    asked.delete(message.id);
    if (message.failure === undefined) question?.resolve(message.value);
    else question?.reject(new Error(message.failure));
  });
  const ask =
    (name: string) =>
    (...args: unknown[]) =>
      new Promise((resolve, reject) => {
        asked.set(++lastId, { resolve, reject });
        cloud.send({ id: lastId, name, args } satisfies ToCloud);
      });
  const commands = new Proxy<SimulatorPart['commands']>({}, { get: (_none, name) => ask(String(name)) });
  registerPart({ name: 'cloud', commands, panel: () => panel });
  await isHandedOver;
}
