/*
 * Holds the texts for three ways to connect, by dongle, Bluetooth and cable, as plain data in one
 * shape and a fixed order.
 */
import { type IconName } from '../controls/icon/icons';

/** A way to connect a device to the computer, as it is offered and as it is explained. */
export interface ConnectionWay {
  /**
   * Typed by the icon set, so a name that isn't in it fails to compile.
   */
  readonly icon: IconName;
  /**
   * Names the way in short, such as "USB cable".
   */
  readonly title: string;
  readonly text: string;
  /**
   * Heads the steps and may differ from the title: the way called "USB cable" is explained under
   * "Cabled pairing".
   */
  readonly stepsTitle: string;
  /**
   * One entry for each step, in the order in which the user takes them. The texts carry no
   * numbers, so a step can be put in between without changing the others.
   */
  readonly steps: readonly string[];
  /** Stands below the steps, after its first word. */
  readonly more?: readonly [word: string, text: string];
}

/**
 * The cable has nothing to add and leaves `more` out, so a reader of the list has to expect
 * undefined there. Where it is given, the word brings its own colon, as in "Note:".
 */
export const connectionWays: readonly ConnectionWay[] = [
  {
    icon: 'usb',
    title: 'Morva Nexo dongle',
    text: 'Connect using your Morva Nexo dongle',
    stepsTitle: 'Dongle connection',
    steps: [
      'Plug the supplied Morva Nexo Bluetooth adapter into an available USB port on your computer.',
      'Turn on your Morva device.',
    ],
    more: [
      'Advice:',
      'If your Morva device is paired to the dongle and audio is working, but the device for some reason does not appear in the app, try closing and reopening the app. If it still does not appear, unplug and reinsert the Morva Nexo Bluetooth adapter and wait a few seconds for the device to show.',
    ],
  },
  {
    icon: 'bluetooth',
    title: 'Bluetooth',
    text: 'Pair your device over Bluetooth',
    stepsTitle: 'Bluetooth pairing',
    steps: [
      'Turn on your device and set it in pairing mode.',
      'On your Windows PC, open the Bluetooth settings and select your Morva device from the list of available devices.',
    ],
    more: [
      'Note:',
      'For your device to be displayed in this app and personalized using this pairing option, you must use a Morva Corvo3 Series headset. Other Morva devices still connect to your PC via Bluetooth and work for calls and meetings, but they will not be shown in this app using this pairing method instead you need to use the Morva Nexo Bluetooth adapter (dongle) or a USB cable.',
    ],
  },
  {
    icon: 'cable',
    title: 'USB cable',
    text: 'Connect your device with a USB cable',
    stepsTitle: 'Cabled pairing',
    steps: [
      'Plug the USB cable to a free USB port on your computer.',
      'Connect the opposite end of the cable to your Morva device until it clicks into place.',
      'Turn on your device.',
    ],
  },
];
