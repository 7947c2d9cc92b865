/*
 * Turns the state of the ports into rows of the cameras panel. It changes nothing itself: a button
 * carries the name of a command from `controls.ts` and its arguments, fixed when the row is built.
 */
import { button, type PanelRow } from '../../controls';
import { models } from '../data';
import type { UsbPorts } from './usb-ports';

/** What a person at the simulated desktop sees of the cameras: those that are plugged in, then the others. */
export function panelOf({ all }: UsbPorts): PanelRow[] {
  // Compared by data file name, not by path, so a camera attached with changes hides the plug-in
  // row of its kind too.
  const present = new Set(all.map(({ camera }) => camera.name));
  return [
    ...all.map(({ camera: { isUsedElsewhere, model, path, people = 0 } }) => ({
      label: model.name,
      detail: people ? `USB, sees ${people}` : 'USB',
      buttons: [
        button('Unplug', 'detach', path),
        isUsedElsewhere
          ? button('End its use', 'setStreaming', path, false)
          : button('Use in another program', 'setStreaming', path, true),
        button('Let somebody in', 'setPeople', path, people + 1),
        ...(people ? [button('Empty the room', 'setPeople', path, 0)] : []),
      ],
    })),
    ...Object.entries(models)
      .filter(([name]) => !present.has(name))
      .map(([name, model]) => ({ label: model.name, buttons: [button('Plug in', 'attach', name)] })),
  ];
}
