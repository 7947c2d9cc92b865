import { offerControls } from './controls';
import { openDoor } from './door';
import { CloudServer, isTrouble } from './server';
import { subjects } from './routes';

/** Where a development build of the program looks for the cloud. */
const PORT = 4180;

/** The cloud as it stands at the start: `SIMULATED_CLOUD` may name a trouble that it is in. */
export function startCloud(address: string): CloudServer['respond'] {
  const server = new CloudServer(address);
  const trouble = process.env.SIMULATED_CLOUD ?? '';
  if (isTrouble(trouble)) for (const subject of subjects) server.troubles.set(subject, trouble);
  offerControls(server);
  return (request, response) => server.respond(request, response);
}

if (require.main === module) {
  void openDoor(startCloud, PORT).then(({ address }) => console.log(`The cloud is at ${address}`));
}
