import { button, changed, type PanelRow, registerPart } from '../controls';
import type { Configuration } from './cloud';
import { type Subject, subjects } from './routes';
import type { CloudServer, Trouble } from './server';
import type { Release } from './shelf';

/** What a test, or a person at the simulated desktop, may do to the cloud. */
export const commandsOf = (server: CloudServer) => {
  const { cloud, heard, troubles } = server;
  const change =
    <Args extends unknown[]>(work: (...args: Args) => void) =>
    (...args: Args): void => {
      work(...args);
      changed();
    };
  return {
    /** All subjects get into trouble, or those that are named. */
    trouble: change((trouble: Trouble, ...about: Subject[]) => {
      for (const subject of about.length ? about : subjects) troubles.set(subject, trouble);
    }),
    recover: change((...about: Subject[]) => {
      for (const subject of about.length ? about : subjects) server.recover(subject);
    }),

    /** A new configuration for all installations. */
    configure: change((changes: Partial<Configuration>) => cloud.configure(changes)),
    /** For one model only, with the firmware that it comes with. The name is that of its data file, here and below. */
    prescribe: change((name: string, settings: object) => cloud.prescribe(name, settings)),
    releaseFirmware: change((name: string, version: string, more?: Partial<Release>) =>
      cloud.firmware.add(name, { ...more, version }),
    ),
    releaseFirmwareForAll: change(() => cloud.firmware.addForAll()),
    releaseApplication: change((version: string) => {
      cloud.application.version = version;
    }),
    setResourceVersion: change((version: string) => {
      cloud.resourceVersion = version;
    }),

    heard: (subject?: Subject) => heard.filter((question) => !subject || question.subject === subject),
    clientTokens: () => cloud.clientTokens,
    analytics: () => cloud.analytics,
  };
};

const moods: [Trouble, string][] = [
  ['slow', 'Slow down'],
  ['refuse', 'Refuse'],
  ['nonsense', 'Talk nonsense'],
  ['gone', 'Take away'],
];

function panelOf({ cloud, troubles }: CloudServer): PanelRow[] {
  const [trouble] = troubles.values();
  return [
    {
      label: 'Answers',
      detail: trouble ? `In trouble: ${trouble}` : 'Well',
      buttons: trouble
        ? [button('Recover', 'recover')]
        : moods.map(([name, label]) => button(label, 'trouble', name)),
    },
    { label: 'Firmware', buttons: [button('Release for all devices', 'releaseFirmwareForAll')] },
    {
      label: 'Morva Pallex',
      detail: cloud.application.version,
      buttons: [button('Release 9.0.0', 'releaseApplication', '9.0.0')],
    },
  ];
}

export function offerControls(server: CloudServer): void {
  registerPart({ name: 'cloud', commands: commandsOf(server), panel: () => panelOf(server) });
}
