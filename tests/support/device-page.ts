import { type FrameLocator } from '@playwright/test';

/** The page of a device in the main window, and what opens from there. */
export function devicePage(window: FrameLocator) {
  const panel = window.getByRole('dialog', { name: 'Device settings' });
  const settings = window.locator('app-device-details').getByRole('button', { name: 'Settings' });
  /** By keyboard: a click could miss the tab while the panel slides in. */
  const tab = (name: string) => panel.getByRole('tab', { name }).press('Enter');
  const dialog = (name: string | RegExp) => window.getByRole('dialog', { name });
  return {
    /** The button that opens the settings. */
    settings,
    /** The settings themselves. */
    panel,
    dialog,

    /** From the list of devices; of those with the same name the latest comes first. */
    open: (name: string) =>
      window
        .getByRole('button', { name: `Open ${name}`, exact: true })
        .first()
        .click(),
    async openSettings(name?: string): Promise<void> {
      await settings.click();
      if (name) await tab(name);
    },
    tab,
    /** Presses a button of the settings. */
    press: (name: string) => panel.getByRole('button', { name, exact: true }).click(),
    /** Presses a button in the dialog of that title. */
    answer: (question: string, answer: string) =>
      dialog(question).getByRole('button', { name: answer, exact: true }).last().click(),
    /** What a row of the settings has in place of a value: it opens a dialog. */
    row: (name: string) => panel.getByRole('button', { description: name, exact: true }),
    /** Chooses from a list, in the settings or in a dialog. */
    choose: async (list: string, option: string) => {
      await window.getByRole('combobox', { name: list }).click();
      await window.getByRole('option', { name: option, exact: true }).click();
    },
  };
}

export type DevicePage = ReturnType<typeof devicePage> & {
  /** The number of the device, for the simulator. */
  id: number;
};
