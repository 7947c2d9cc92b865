/*
 * Checks a race in the store: the user applies a space while `load` still waits for the camera's
 * own answer. The bridge holds that answer back until `end` is called, and then gives another
 * space or fails. In both cases the applied one must stay.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { RoomBoundaryEvents } from '@shared/events';
import { type RoomBoundaryTemplate } from '@shared/models';
import { installBridge } from '../../testing/fake-bridge';
import { OpenSettings } from '../devices/settings/dialogs/setting-dialogs';
import { RoomBoundaryStore } from './room-boundary-store';

const [red, green]: RoomBoundaryTemplate[] = ['red', 'green'].map((name) => ({ id: name, name }));

it.each<[string, () => RoomBoundaryTemplate]>([
  ['tells late what it had before', () => red],
  [
    'never tells',
    () => {
      throw new Error('No answer in time');
    },
  ],
])('shows the space that was applied, also when the camera %s', async (_what, answer) => {
  let end = () => {};
  const limit = new Promise<void>((resolve) => (end = resolve));
  installBridge({
    [RoomBoundaryEvents.GetAllRoomBoundaryTemplates]: () => [red, green],
    [RoomBoundaryEvents.GetRoomBoundaryDefaultTemplate]: () => limit.then(answer),
  });
  const settings = { device: signal({ deviceId: '1' }), deviceHas: vi.fn(), addSaved: vi.fn() };
  TestBed.configureTestingModule({
    providers: [RoomBoundaryStore, { provide: OpenSettings, useValue: settings }],
  });
  const store = TestBed.inject(RoomBoundaryStore);
  // Not awaited yet, because it can't finish before `end` is called.
  const loading = store.load();
  await store.applyTemplate(green);
  end();
  // Also shows that the camera's failure is swallowed once a space has been applied; otherwise
  // this would throw.
  await loading;
  expect(store.defaultTemplate()).toBe(green);
});
