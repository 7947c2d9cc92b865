/*
 * Sets up, saves, applies and previews the spaces in which a room camera looks for people. The
 * room fixture plugs a camera in, opens its settings and passes on a Room, which bundles the
 * clicks of a user with direct calls over the bridge. Tests use the clicks for what they are
 * about, and the bridge to store spaces quickly or to ask the camera how it frames its picture.
 * That answer is the recurring check: set-up and preview switch the camera to its full picture,
 * and leaving them has to bring back what was there before.
 */
import { type FrameLocator, type Page } from '@playwright/test';
import {
  DeviceManagementEvents,
  EventsDescriptor,
  RoomBoundaryEvents,
  VideoModeEvents,
  WhiteboardEvents,
} from '@shared/events';
import { enumVideoMode, WindowType } from '@shared/models';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { barriers } from './support/barriers';
import { type Bridge } from './support/bridge';
import { type DevicePage } from './support/device-page';
import { expect, pageOf, type Program, test as base, windowOf } from './support/program';

const { FRAMORA, FULL_SCREEN } = enumVideoMode;
/**
 * The name of the preview's window is shortened here; the value is the same.
 */
const { Main, RoomBoundaryTemplatePreviewModal: PreviewWindow } = WindowType;

/** The settings of a room camera, as a user opens them. */
class Room {
  /**
   * Empty until enter has run. The fixture calls it before a test begins, and a test that calls it
   * again goes on with the new camera.
   */
  camera!: DevicePage;

  constructor(
    readonly program: Program,
    readonly page: Page,
    readonly main: FrameLocator,
    readonly bridge: Bridge,
    private readonly openDevice: (dataFile: string, changes?: object) => Promise<DevicePage>,
  ) {}

  /**
   * Read from the current camera at each use, so after another enter the calls below reach the new
   * camera. It is text for the bridge; the simulator gets it turned back into a number.
   */
  get deviceId(): string {
    return String(this.camera.id);
  }

  /** Plugs the camera in and opens its settings. */
  async enter(changes?: object): Promise<void> {
    this.camera = await this.openDevice('vidora-50', changes);
    await this.camera.openSettings('Camera');
  }

  /**
   * What opens later comes later in the document, so the last match is the button of the dialog on
   * top when the page beneath has one of the same name.
   */
  press(name: string): Promise<void> {
    return this.main.getByRole('button', { name, exact: true }).last().click();
  }

  /** Opens the set-up of a new space, past its instructions. */
  async setUp(): Promise<void> {
    await this.main.getByRole('button', { name: 'Set up' }).first().click();
    await this.press('OK');
  }

  async measure(depth: number, width: number): Promise<void> {
    await this.main.getByLabel('Depth').fill(String(depth));
    await this.main.getByLabel('Width').fill(String(width));
    // A text field reports its change when the focus leaves it, so the second field is left as
    // well.
    await this.main.getByLabel('Width').blur();
  }

  async save(name: string): Promise<void> {
    await this.main.getByPlaceholder('Enter name').fill(name);
    await this.press('Apply');
  }

  /**
   * Saves over the bridge, without the dialogs, and makes the space the camera's current one. Mind
   * the order: width comes before depth here, while measure takes the depth first.
   */
  store(name: string, width = 300, depth = 200): Promise<unknown> {
    const roomBoundaryTemplate = { name, width, depth };
    return this.bridge.invoke(RoomBoundaryEvents.SaveAndSetNewRoomBoundaryDefaultTemplate, {
      deviceId: this.deviceId,
      roomBoundaryTemplate,
    });
  }

  dialog(name: string | RegExp) {
    return this.main.getByRole('dialog', { name });
  }

  trouble(kind: 'failNext' | 'stallNext', call: string): Promise<unknown> {
    return this.program.simulate('devices', kind, Number(this.deviceId), call);
  }

  /** How the camera frames its picture. */
  readonly framing = () => this.bridge.invoke(VideoModeEvents.GetVideoMode, this.deviceId);
  /** With the zoom, and whether the whiteboard is in the picture's place. */
  readonly view = async () => [
    await this.framing(),
    (await this.bridge.invoke(VideoModeEvents.GetZoom, this.deviceId))[0],
    (await this.bridge.invoke(WhiteboardEvents.GetWhiteboardStreaming, this.deviceId))[0],
  ];
  /**
   * An arrow function, like the two above, so that it keeps its object when a test hands it over
   * uncalled, as in expect.poll(room.view).
   */
  readonly stored = async () =>
    (await this.bridge.invoke(RoomBoundaryEvents.GetAllRoomBoundaryTemplates)).map(({ name }) => name);
}

const test = base.extend<{ room: Room }>({
  // A test gets its room with the camera attached and its settings open.
  room: async ({ program, desktop, mainWindow, bridge, openDevice }, use) => {
    const room = new Room(program, desktop, mainWindow, bridge, openDevice);
    await room.enter();
    await use(room);
  },
});
test.use({ env: { SIMULATED_DEVICES: '' } });

test('the picture tells who would be inside a new space, which the camera then uses', async ({ room }) => {
  const { main, page } = room;
  test.slow(); // without a graphics card, each look at a picture keeps a processor busy for seconds
  // The file name of a mark tells on which side its person is: "true" stands for inside the space,
  // "false" for outside.
  const marks = (kind: boolean) => main.locator(`.mark img[src$="face-marking-${kind}.svg"]`);
  // Whoever is beyond the edge of a narrower picture would count as inside.
  await room.bridge.invoke(VideoModeEvents.SetZoom, room.deviceId, 2);
  await room.bridge.invoke(WhiteboardEvents.SetWhiteboardStreaming, room.deviceId, true);
  await room.setUp();
  // Set-up needs the whole picture. The zoom of 2 and the whiteboard chosen above become 1 and
  // false, and they return once "Next" is pressed.
  await expect.poll(room.view).toEqual([FULL_SCREEN, 1, false]);
  // Wide and deep enough for the four people in the picture. Finding them takes long without a
  // graphics card, hence the minute.
  await room.measure(6, 6);
  await expect(marks(true)).toHaveCount(4, { timeout: 60_000 });
  expect(await barriers(page)).toEqual([]);
  // The width stays at 6 and the depth shrinks to 1.3, so it is the distance from the camera that
  // puts two people outside.
  await room.measure(1.3, 6);
  // From left to right; the two in the middle sit further away.
  const areInside = () =>
    main
      .locator('.mark img')
      .evaluateAll((images) => images.map((image) => (image as HTMLImageElement).src.includes('true')));
  await expect.poll(areInside).toEqual([true, false, false, true]);
  // Another page is asked for from outside while the measures are unsaved. "Cancel" must keep the
  // set-up open, as the steps below go on with it.
  await room.bridge.invoke(EventsDescriptor.OpenWindow, Main, true, false, EventsDescriptor.ShowUpdatesPage);
  await room.dialog('Your changes will not be saved').getByRole('button', { name: 'Cancel' }).click();

  await room.press('Next');
  await expect(main.getByPlaceholder('Enter name')).toBeFocused();
  await expect.poll(room.view).toEqual([FRAMORA, 2, true]);
  await room.trouble('failNext', 'setRoomBoundaryDefaultAsync');
  await room.save('Blue room');
  await expect(room.dialog('Unknown error. Try again.')).toBeVisible();
  // The camera has refused the space, so it must not be among the saved ones either.
  expect(await room.stored()).toEqual([]);
  await room.press('OK');
  // The failure is used up and the name is still in its field, so Enter is enough for a second
  // attempt.
  await main.getByPlaceholder('Enter name').press('Enter');
  await expect(room.dialog('Roomwise applied')).toContainText('Blue room / ');
  await room.press('OK');
  await expect(main.getByText('Blue room', { exact: true })).toBeVisible();

  await room.setUp();
  // The same measures and the same name as before; the two together are what is refused.
  await room.measure(1.3, 6);
  await room.press('Next');
  await room.save('Blue room');
  await expect(room.dialog('An Roomwise with the same name and meeting room dimensions')).toBeVisible();
});

test('whatever keeps people from being marked, a space can be saved and left', async ({ room }) => {
  const { main, page, program } = room;
  // Stops the models from loading. This has to be in place before the set-up opens, because that
  // is when they are asked for.
  await page.route('**/model.json', (route) => route.abort());
  await room.setUp();
  await expect(main.getByText('Nobody can be marked')).toBeVisible();
  await room.measure(2, 3);
  await room.press('Next');
  await room.save('Dark room');
  await room.press('OK');
  expect(await room.stored()).toEqual(['Dark room']);

  // The change of the picture hangs while the user already goes back. The dialog must close all
  // the same, and the camera must end in its usual framing.
  await room.trouble('stallNext', 'setVideoModeAsync');
  await room.setUp();
  await room.press('Back');
  await expect(room.dialog('Roomwise setup')).toHaveCount(0);
  await expect.poll(room.framing).toBe(FRAMORA);

  await room.setUp();
  // Unplugging the camera closes the set-up. The camera attached next must not bring it back by
  // itself.
  await program.simulate('devices', 'detach', Number(room.deviceId));
  await expect(room.dialog('Roomwise setup')).toHaveCount(0);
  const galleryMode = 3; // one that this program doesn't know
  await room.enter({ parts: { camera: { galleryMode } } });
  await expect(room.dialog('Roomwise setup')).toHaveCount(0);
  await room.setUp();
  await expect(main.getByText('Video preview not available')).toBeVisible();
});

test('saved spaces are applied, renamed, deleted, and carried to other computers', async ({ room }) => {
  const { main, page, program } = room;
  await room.store('Red room');
  // Saved last, so this is the space in use when the list opens.
  await room.store('Green room');
  const list = main.getByRole('list', { name: 'Available spaces' });
  const rowOf = (name: string) => list.getByRole('listitem').filter({ hasText: name });
  const apply = async (name: string) => {
    await rowOf(name).getByText(name).click();
    await room.press('Apply');
    await expect(room.dialog('Roomwise applied')).toContainText(name);
    // The confirmation has to be gone before the function returns, or the next call could take the
    // old one for its own.
    await room.press('OK');
    await expect(room.dialog('Roomwise applied')).toHaveCount(0);
  };
  // The list appears although the camera hasn't said which space it uses. Going back and selecting
  // again asks anew, and this time the answer comes.
  await room.trouble('stallNext', 'getRoomBoundaryDefaultAsync');
  await room.press('Select');
  await expect(rowOf('Green room')).toBeVisible();
  await expect(main.getByRole('button', { name: 'Apply' })).toBeDisabled(); // it would be "None"
  await room.press('Back');
  await room.press('Select');
  await expect(rowOf('Green room').getByRole('radio')).toBeChecked();
  expect(await barriers(page)).toEqual([]);
  await apply('Red room');
  // Going back to no space at all is also a call to the camera, and it can fail in the same way.
  await room.trouble('failNext', 'setRoomBoundaryDefaultAsync');
  await rowOf('None').getByText('None').click();
  await room.press('Apply');
  await expect(room.dialog('Upload error. Try again.')).toBeVisible();
  await room.press('OK');
  await apply('None');

  await main.getByRole('button', { name: 'Rename Red room' }).click();
  await main.getByPlaceholder('Enter name').fill('Green room');
  await room.press('Save');
  // A name that is taken is refused on the spot: the field keeps the focus and the row its old
  // name.
  await expect(main.getByText('An Roomwise with the same name')).toBeVisible();
  await expect(main.getByPlaceholder('Enter name')).toBeFocused();
  await expect(rowOf('Red room')).toBeVisible();
  await main.getByPlaceholder('Enter name').fill('Quiet room');
  await main.getByPlaceholder('Enter name').press('Enter');
  // The renamed space is the chosen one afterwards, although "None" was applied last.
  await expect(rowOf('Quiet room').getByRole('radio')).toBeChecked();

  const file = join(program.home, 'rooms.json');
  const choose = async (path: string, button: string) => {
    // The file dialog belongs to the desktop page, not to the frame of the main window, so it is
    // looked for there.
    await page.getByRole('dialog').getByLabel('Path').fill(path);
    await page.getByRole('dialog').getByRole('button', { name: button }).click();
  };
  await room.press('Export');
  // The first "Export" lets the user choose spaces, the second asks for a path.
  await main.getByLabel('Select all').check();
  await room.press('Export');
  await choose('/proc/rooms.json', 'Save'); // nobody can write there
  await expect(room.dialog('An error occurred while exporting. Try again.')).toBeVisible();
  await room.press('OK');
  // One press is enough now, because the selection has outlived the failure.
  await room.press('Export');
  await choose(file, 'Save');
  await expect(room.dialog('Export successful')).toBeVisible();
  await room.press('OK');

  // Deleted before the import, so that the row can come back only from the file.
  await main.getByRole('button', { name: 'Delete Quiet room' }).click();
  await room.press('Delete');
  await expect(rowOf('Quiet room')).toHaveCount(0);
  await room.press('Import');
  await choose(file, 'Open');
  await expect(room.dialog('Import successful')).toContainText('Quiet room');
  await room.press('OK');
  await expect(rowOf('Quiet room')).toBeVisible();
  // The same path, now with a text that is no JSON, so that reading works and understanding it
  // doesn't.
  await writeFile(file, 'damaged');
  await room.press('Import');
  await choose(file, 'Open');
  await expect(room.dialog('An error occurred while importing.')).toBeVisible();
});

test('a saved space is tried out in a window, which leaves the camera as it was', async ({ room }) => {
  test.slow(); // people are looked for
  const { main, page, program } = room;
  await room.store('Red room');
  await room.press('Select');
  // The window has two sides: preview is the page inside it, frame the border around it with the
  // title and the "Close" button.
  const preview = pageOf(page, PreviewWindow);
  const frame = page.getByRole('region', { name: 'Video Preview - Red room' });
  const open = async () => {
    await room.press('Preview');
    await expect(preview.locator('video')).toBeVisible();
    // Waiting for the full picture gives the later check its meaning. Without it, the usual
    // framing could be seen before the preview had changed anything.
    await expect.poll(room.framing).toBe(FULL_SCREEN);
  };
  await expect(main.getByRole('button', { name: 'Preview' })).toBeEnabled();
  // A camera whose picture is in use elsewhere can't be previewed, and the button follows without
  // the page being opened anew.
  await program.simulate('devices', 'setStreaming', Number(room.deviceId), true);
  await expect(main.getByRole('button', { name: 'Preview' })).toBeDisabled();
  await program.simulate('devices', 'setStreaming', Number(room.deviceId), false);
  await open();
  await expect(preview.locator('.mark').first()).toBeVisible({ timeout: 60_000 });
  expect(await barriers(page, PreviewWindow)).toEqual([]);
  await frame.getByRole('button', { name: 'Close', exact: true }).click();
  await expect.poll(room.framing).toBe(FRAMORA);

  await open();
  await program.simulate('devices', 'detach', Number(room.deviceId));
  // The preview goes together with the dialogs of the main window beneath it.
  await expect(frame).toHaveCount(0);
  await expect(main.getByRole('dialog')).toHaveCount(0);
});

test('each camera shows its own room in the preview, one after the other', async ({ room }) => {
  const { main, page, program, bridge } = room;
  const first = room.deviceId;
  // Both cameras come from the same data file. Their own stream names let the program tell one
  // picture from the other.
  const streamNames = { Panoramic: 'Second camera', Content: 'Second camera Content' };
  const changes = { ESN: 'second', parts: { camera: { streamNames } } };
  const second = String(await program.simulate('devices', 'attach', 'vidora-50', changes));
  // Saved through the first camera but offered for the second as well, as the second round relies
  // on.
  await room.store('Red room');
  const isFilming = async (id: string) =>
    (await bridge.invoke(DeviceManagementEvents.GetDeviceStreamingStatus, id))[0];
  const preview = pageOf(page, PreviewWindow);

  for (const [shown, other] of [
    [first, second],
    [second, first],
  ]) {
    await room.press('Select');
    await main.getByRole('radio', { name: 'Red room' }).press('Space');
    await room.press('Preview');
    await expect(preview.locator('video')).toBeVisible();
    await expect.poll(() => isFilming(shown)).toBeTruthy();
    // One look is enough here, because the shown camera is known to be filming by now.
    expect(await isFilming(other)).toBeFalsy();
    // The way back serves to reach the second camera, so the last round ends with its preview
    // open.
    if (shown === second) break;
    // The preview lies over these buttons, so the keyboard presses them.
    await main.getByRole('dialog').last().getByRole('button', { name: 'Back', exact: true }).press('Enter');
    // The window must have closed before the buttons it covered are clicked with the pointer.
    await expect(windowOf(page, PreviewWindow)).toHaveCount(0);
    await room.press('Cancel');
    await main.getByRole('button', { name: 'Back', exact: true }).click();
    await room.camera.open('Morva Vidora 50'); // the latest comes first
    // The settings now open belong to the second camera, while room.deviceId still names the
    // first. That is why the loop works with its own two ids.
    await room.camera.openSettings('Camera');
  }
});
