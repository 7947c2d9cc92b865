/*
 * Checks the assembled contract against the channel tables and the list of names that pages may
 * use.
 */
import * as tables from '@shared/events';
import { expect, it } from 'vitest';
import { ALLOWED_CHANNELS, contract } from '.';

/**
 * The values of this table are arguments on `settings.VideoSettings`, not channels, so they have
 * no rows.
 */
const { videoSettingsMethod: _indexes, ...channelTables } = tables;
const wireNames = new Set(Object.values(channelTables).flatMap((table) => Object.values<string>(table)));

it('has a row for every channel of the tables, and for no other', () => {
  expect(Object.keys(contract).sort()).toEqual([...wireNames].sort());
});

it('answers on channels that windows are told things on', () => {
  // Replies chosen by a function are skipped, as they depend on arguments.
  const replies = Object.values(contract)
    .map((row) => ('reply' in row ? row.reply : undefined))
    .filter((reply) => typeof reply === 'string');
  // Keeps the loop below from passing on an empty list.
  expect(replies.length).toBeGreaterThan(50);
  for (const reply of replies) expect(contract[reply], reply).toHaveProperty('push');
});

it('lets pages use all channels but those of the power-save blocker and the window bridge itself', () => {
  const refused = [...wireNames].filter((name) => !ALLOWED_CHANNELS.has(name));
  expect(refused).toEqual(
    [tables.PowerManagementEvents, tables.BridgeReports].flatMap((table) => Object.values<string>(table)),
  );
});
