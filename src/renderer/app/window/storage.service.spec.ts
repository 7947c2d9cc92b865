/*
 * Checks both outcomes of storing a value: the record that goes out over the write channel, and
 * the answer when writing fails. The fake bridge plays the settings store, with one answer per
 * channel.
 */
import { TestBed } from '@angular/core/testing';
import { EventsDescriptor, LoggingEvents } from '@shared/events';
import { rendererAccessibleStorageKeys } from '@shared/models';
import { installBridge } from '../../testing/fake-bridge';
import { StorageService } from './storage.service';

const { GetRendererAccessibleStorageItem: read, SetRendererAccessibleStorageItem: write } = EventsDescriptor;
const key = rendererAccessibleStorageKeys.KEY_SHOW_ROOM_BOUNDARY_INSTRUCTION;

describe('StorageService', () => {
  // Only the value may change. A locked record stays locked, and a key without a record gets one
  // that is unlocked.
  it.each([
    [
      'keeps the rest of a stored record',
      { key, value: true, locked: true },
      { key, value: false, locked: true },
    ],
    ['writes a full record where there was none', undefined, { key, value: false, locked: false }],
  ])('%s', async (_case, stored, expected) => {
    const bridge = installBridge({ [read]: () => stored });

    expect(await TestBed.inject(StorageService).setStorageItem(key, false)).toBe(true);
    expect(bridge.sentOn(write)).toEqual([[{ key, value: expected }]]);
  });

  it('tells when a value could not be stored', async () => {
    // Only the write is refused, so the failure comes after the record has been read.
    const bridge = installBridge({ [write]: () => Promise.reject({ message: 'disk is full' }) });

    expect(await TestBed.inject(StorageService).setStorageItem(key, false)).toBe(false);
    expect(JSON.stringify(bridge.sentOn(LoggingEvents.LogError))).toContain('Error setting storage key');
  });
});
