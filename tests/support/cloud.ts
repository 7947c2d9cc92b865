import { commandsOf } from '../../simulator/cloud/controls';
import { openDoor } from '../../simulator/cloud/door';
import { CloudServer } from '../../simulator/cloud/server';

/** The simulated cloud in the test's own process, with its controls. */
export async function openCloud() {
  const { address, close } = await openDoor(() => (request, response) => server.respond(request, response));
  const server = new CloudServer(address);
  return { address, close, ...commandsOf(server) };
}

export type TestCloud = Awaited<ReturnType<typeof openCloud>>;
