/*
 * Runs the softphone service against a fake bridge and checks that one request serves several
 * watchers, that pushed lists reach them, and that names come sorted.
 */
import { EnvironmentInjector, createEnvironmentInjector, runInInjectionContext } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { SoftphoneEvents } from '@shared/events';
import { type SoftphoneData } from '@shared/models';
import { installBridge } from '../../testing/fake-bridge';
import { SoftphoneService } from './softphone.service';

const data = (...names: string[]): SoftphoneData => ({
  softphoneList: [],
  softphoneActiveList: names.map((name) => ({ id: name, name, microsoft: false })),
});

it('softphones are asked for once, follow every change, and come by name', async () => {
  const bridge = installBridge({ [SoftphoneEvents.GetData]: () => data('Talkwell', 'Conferra') });
  const softphones = TestBed.inject(SoftphoneService);
  const seen: string[][] = [[], []];
  // Each watcher writes the names it last received into its own slot of `seen`.
  const watch = (watcher: number) =>
    softphones
      .getSoftphoneActiveArrayObservable()
      .subscribe((list) => (seen[watcher] = list.map(({ name }) => name)));

  // Stands for a page that subscribes first and is destroyed before the program ends.
  const firstPage = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
  runInInjectionContext(firstPage, () => watch(0));
  await vi.waitFor(() => expect(seen[0]).toEqual(['Conferra', 'Talkwell']));
  // The late watcher gets the replayed list during `subscribe`, so it has its value although it
  // leaves at once.
  watch(1).unsubscribe();
  expect(seen[1]).toEqual(seen[0]);

  firstPage.destroy();
  bridge.push(SoftphoneEvents.SendData, data('Zent', 'Anna'));
  // Slot 0 still follows after its injector is gone; slot 1 keeps the old names because it
  // unsubscribed.
  expect(seen).toEqual([
    ['Anna', 'Zent'],
    ['Conferra', 'Talkwell'],
  ]);
  expect(bridge.sentOn(SoftphoneEvents.GetData)).toHaveLength(1);
});
