import type { Server } from 'node:net';
import { command, onChanged, parts } from '../controls';
import type { FromCloud, ToCloud } from './apart';
import { offerControls } from './controls';
import { openDoor, serverOf } from './door';
import { CloudServer, isTrouble } from './server';
import { subjects } from './routes';

/** Where a development build of the program looks for the cloud. */
const PORT = 4180;

/** The cloud as it stands at the start: `SIMULATED_CLOUD` may name a trouble that it is in, then the subjects. */
export function startCloud(address: string): CloudServer['respond'] {
  const server = new CloudServer(address);
  const [trouble, ...about] = (process.env.SIMULATED_CLOUD ?? '').split(' ');
  const troubled = subjects.filter((subject) => !about.length || about.includes(subject));
  if (isTrouble(trouble)) for (const subject of troubled) server.troubles.set(subject, trouble);
  offerControls(server);
  return (request, response) => server.respond(request, response);
}

/** Answers at the door that the simulated desktop has opened, and does what it passes on. */
function serveDesktop(): void {
  const tell = (message: FromCloud) => process.send?.(message);
  const tellPanel = () => tell({ panel: parts().flatMap(({ panel }) => panel?.() ?? []) });
  const hear = async (message: ToCloud, door?: Server) => {
    if ('address' in message) {
      serverOf(startCloud(message.address)).listen(door);
      onChanged(tellPanel);
      return tellPanel();
    }
    const { id, name, args } = message;
    try {
      tell({ id, value: await command('cloud', name, args) });
    } catch (error) {
      tell({ id, failure: error instanceof Error ? error.message : String(error) });
    }
  };
  process.on('message', (message: ToCloud, door?: Server) => void hear(message, door));
  process.on('SIGINT', () => undefined); // Ctrl+C reaches everybody, and the program still has questions
  process.on('disconnect', () => process.exit());
}

if (process.send) serveDesktop();
else if (require.main === module) {
  void openDoor(startCloud, PORT).then(({ address }) => console.log(`The cloud is at ${address}`));
}
