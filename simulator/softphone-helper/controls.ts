import { button, changed, type PanelRow, registerPart } from '../controls';
import { type CallPrograms, type Manner } from './call-programs';

/** What a test, or a person at the simulated desktop, may do to the call programs and to their helper. */
const commandsOf = (callPrograms: CallPrograms) => ({
  start: (id: string) => callPrograms.start(id),
  quit: (id: string) => callPrograms.start(id, false),
  uninstall: (id: string) => callPrograms.uninstall(id),
  /** The helper dies. */
  crash: () => callPrograms.breakLine(),
  behave(manner: Manner): void {
    callPrograms.manner = manner;
    changed();
  },
  /** What the helper has been told, by all of its runs. */
  heard: () => callPrograms.heard,
  isHelperRunning: () => callPrograms.isHelperRunning,
});

function panelOf({ programs, isHelperRunning, manner }: CallPrograms): PanelRow[] {
  return [
    ...programs.map(({ id, name, isRunning }) => ({
      label: name,
      detail: isRunning ? 'Running' : 'Not running',
      buttons: [isRunning ? button('Quit', 'quit', id) : button('Start', 'start', id)],
    })),
    {
      label: 'Helper',
      detail: isHelperRunning ? 'Running' : 'Not running',
      buttons: [
        ...(isHelperRunning ? [button('Crash', 'crash')] : []),
        manner === 'silent' ? button('Speak', 'behave', 'well') : button('Fall silent', 'behave', 'silent'),
      ],
    },
  ];
}

export const registerCallPrograms = (callPrograms: CallPrograms): void =>
  registerPart({
    name: 'softphones',
    commands: commandsOf(callPrograms),
    panel: () => panelOf(callPrograms),
  });
