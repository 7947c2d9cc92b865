import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';

type Respond = (request: IncomingMessage, response: ServerResponse) => Promise<void>;

export interface Door {
  readonly address: string;
  close(): Promise<void>;
}

/** An answer that fails breaks its connection, as a server does that has a fault. */
export const serverOf = (respond: Respond) =>
  createServer((request, response) => {
    respond(request, response).catch((error: unknown) => {
      console.error(error);
      response.destroy();
    });
  });

/** Opens an address on this computer. Who answers there is called for with the first question. */
export async function openDoor(call: (address: string) => Respond, port = 0): Promise<Door> {
  let respond: Respond | undefined;
  const server = serverOf((request, response) => (respond ??= call(address))(request, response));
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject).listen(port, '127.0.0.1', resolve);
  });
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  return {
    address,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}
