/*
 * Takes one home folder through four starts: with a first organisation, with a second, with the
 * second while its cloud is gone, and with none. After each it checks which values hold and which
 * are locked. The deployment file decides which cloud is asked, while the folder stays the same,
 * so each stage builds on what the one before left behind and their order cannot be changed.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { RendererEvents, SoftphoneEvents } from '@shared/events';
import { WindowType } from '@shared/models';
import { Bridge } from './support/bridge';
import { type TestCloud, openCloud } from './support/cloud';
import { type Program, expect, pageOf, test } from './support/program';

/** What IT departments prescribe for computers that they never see. */

let home: string;
let first: TestCloud;
let second: TestCloud;

test.beforeEach(async () => {
  home = await mkdtemp(join(tmpdir(), 'morva-pallex-'));
  await mkdir(join(home, 'Morva Pallex'));
  [first, second] = await Promise.all([openCloud(), openCloud()]);
});
test.afterEach(async () => {
  await Promise.all([first.close(), second.close()]);
  await rm(home, { recursive: true, force: true });
});

test('a computer follows its organisation to another one, without a network, and out of it', async ({
  startProgram,
  page,
}) => {
  const deploymentFile = join(home, 'Morva Pallex', 'morvapallex.json');
  const bridge = new Bridge(pageOf(page, WindowType.Main));
  let program: Program | undefined;
  const start = async (organisation?: TestCloud) => {
    // The earlier run has to end before the deployment file changes and a new program starts on
    // the same folder.
    await program?.stop();
    if (!organisation) await rm(deploymentFile);
    else {
      const deployment = { PackageToken: 'TOKEN', OndrixUrl: `${organisation.address}/` };
      await writeFile(deploymentFile, JSON.stringify(deployment));
    }
    program = await startProgram({ home });
    await page.goto(program.address);
  };
  const setting = async (key: string) => {
    const [settings] = await bridge.invoke(RendererEvents.GetAppSettingsFromStore);
    const { value, locked } = settings.find((one) => one.key === key)!;
    // Wrapping locked values lets one comparison check value and lock together: a locked 3 becomes
    // `{ prescribed: 3 }`, an unlocked one stays 3.
    return locked ? { prescribed: value } : value;
  };
  const has = (expected: Record<string, unknown>) =>
    expect
      .poll(async () => {
        const found = Object.keys(expected).map(async (key) => [key, await setting(key)]);
        return Object.fromEntries(await Promise.all(found)) as unknown;
      })
      .toEqual(expected);

  // The values come in mixed forms: 0 and '0' must both arrive as false and '3' as the number 3,
  // while the null entry must not keep the others from being applied.
  first.configure({
    managedAppSettings: [
      null,
      { key: 'FirmwareUrl', value: null },
      { key: 'PallexShowTray', value: '' },
      { key: 'PallexShowNotification', value: 0 },
      { key: 'FirmwareScheduleAllowedTime', value: '20-05' },
      { key: 'FirmwareScheduleAllowPostpone', value: '0' },
      { key: 'NPSDAYSBETWEEN_1st', value: '3' },
      { key: 'SoftphonePreferred', value: 'not-installed' },
    ],
  });
  await start(first);
  await has({
    PallexShowTray: true,
    PallexShowNotification: { prescribed: false },
    FirmwareScheduleAllowedTime: { prescribed: '20-05' },
    FirmwareScheduleAllowPostpone: { prescribed: false },
    NPSDAYSBETWEEN_1st: { prescribed: 3 },
  });
  await has({ SoftphonePreferred: 'parley' }); // in place of the missing one
  // This unlocked choice must outlast the later stages, although the second organisation again
  // prescribes a softphone that is not installed.
  const chosen = { key: 'SoftphonePreferred', value: 'deskcircle', locked: false };
  await bridge.send(SoftphoneEvents.SetPreference, chosen);
  await has({ SoftphonePreferred: 'deskcircle' });

  second.configure({
    managedAppSettings: [
      { key: 'FirmwareScheduleAllowedTime', value: 'at night' },
      { key: 'NPSDAYSBETWEEN_2nd', value: 9 },
      { key: 'SoftphonePreferred', value: 'not-installed' },
    ],
  });
  await start(second);
  // What the first organisation alone prescribed is unlocked again: the postponing returns to true
  // and the 30 replaces its 3, whereas the notification keeps its false. The unusable 'at night'
  // ends as '00-23'.
  const atSecond = {
    PallexShowNotification: false, // the user can change it back
    FirmwareScheduleAllowedTime: '00-23',
    FirmwareScheduleAllowPostpone: true,
    NPSDAYSBETWEEN_1st: 30,
    NPSDAYSBETWEEN_2nd: { prescribed: 9 },
    SoftphonePreferred: 'deskcircle',
  };
  await has(atSecond);

  // With the cloud gone, even the locked 9 must still hold, so it has to come from what the
  // previous run kept.
  second.trouble('gone');
  await start(second);
  await has(atSecond);

  await start();
  // Without an organisation the locked 9 gives way to an unlocked 7, and the other values stay.
  await has({ ...atSecond, NPSDAYSBETWEEN_2nd: 7 });
  await program?.stop();
});
