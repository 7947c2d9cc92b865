/*
 * Offers the updater's orders to tests and to the simulated desktop, whose buttons name the
 * commands they run. The orders land in files that a later or running updater reads.
 */
import { button, changed, registerPart } from '../controls';
import { hold, isHeld, letGo, type Orders, order } from './orders';

const commands = {
  // Orders share one file, so a second click before the next run replaces the first.
  next: (orders: Orders): void => order(orders),
  hold(): void {
    hold();
    changed();
  },
  letGo(): void {
    letGo();
    changed();
  },
};

/** What a test, or a person at the simulated desktop, may do to the firmware updater. */
export const registerUpdater = (): void =>
  registerPart({
    name: 'updater',
    commands,
    // Asks for the hold file on each call, so the button offers whichever of the two commands
    // applies.
    panel: () => [
      {
        label: 'Next update',
        buttons: [
          button('Fails', 'next', { exitCode: 22 }),
          button('Needs the case', 'next', { exitCode: 28 }),
          button('Breaks off', 'next', { breaksOff: true }),
        ],
      },
      {
        label: 'Updates',
        detail: isHeld() ? 'Stop in the middle' : 'Run through',
        buttons: [isHeld() ? button('Let go', 'letGo') : button('Hold', 'hold')],
      },
    ],
  });
