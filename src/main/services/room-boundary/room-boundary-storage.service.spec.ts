/*
 * Runs the template storage and the export and import service against real files in a temporary
 * folder, which is made before each test and removed after it. The store is new each time and
 * works through a real StorageService on that folder, with a test clock that makes creation dates
 * predictable. The export and import service is shared by the tests, as it holds no state.
 */
import { mkdirSync } from 'node:fs';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TestClock } from '../../../../tests/support/clock';
import { RoomBoundaryStorageService } from './room-boundary-storage.service';
import { RoomBoundaryTemplateExportImportService } from './room-boundary-template-export-import.service';
import { StorageService } from '../settings/storage.service';

let folder: string;
let storage: StorageService;
let store: RoomBoundaryStorageService;
const files = new RoomBoundaryTemplateExportImportService();

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'boundaries-'));
  storage = new StorageService({ error: () => undefined }, folder);
  // Months count from 0 here, so 10 is November, as the expected creation date below shows.
  store = new RoomBoundaryStorageService(storage, new TestClock(Date.UTC(2026, 10, 20, 10)));
});
afterEach(() => rm(folder, { recursive: true }));

/**
 * The default size lies within the limits, so a test names only the value that matters to it.
 */
const boundary = (name: string, width = 250, depth = 300) => ({ name, width, depth });
const names = () => store.getRoomBoundaryTemplates().map(({ name }) => name);

it('keeps each boundary once, in whole centimetres, sorted by name', () => {
  // The second one is rounded to 250 by 301 when stored, which makes the third a duplicate. The
  // fourth differs from it by the case of its name and is kept. 90 and 600 are still allowed; 89
  // and 601 are not.
  const isStored = [
    boundary('beta'),
    boundary('Room', 250.4, 300.5),
    boundary('Room', 250, 301),
    boundary('room', 250, 301),
    boundary('Alpha', 90, 600),
    boundary('narrow', 89),
    boundary('deep', 250, 601),
    boundary(''),
    boundary(7 as unknown as string),
  ].map((one) => store.saveRoomBoundaryTemplate(one));
  expect(isStored).toEqual([true, true, false, true, true, false, false, false, false]);
  // Sorting ignores case, so "Room" and "room" tie and stay in the order in which they were saved.
  expect(names()).toEqual(['Alpha', 'beta', 'Room', 'room']);
  // 250.3 and 300.9 round to 250 and 301, the stored size.
  expect(store.getTemplateBasedOnRoomBoundary(boundary('Room', 250.3, 300.9))).toEqual({
    id: expect.stringMatching(/^[\da-f]{8}-[\da-f]{4}-4/),
    templateCreationDate: '2026-11-20T10:00:00.000Z',
    name: 'Room',
    width: 250,
    depth: 301,
  });
});

it.each([
  ['no boundary', boundary('', 0, 0), ''],
  ['no boundary with a name', boundary('odd', 0, 0), ''],
  ['a new boundary', boundary('New'), 'New'],
  ['a known boundary', boundary('Known'), 'Known'],
])('finds the template for a camera with %s', (_what, held, expected) => {
  store.saveRoomBoundaryTemplate(boundary('Known'));
  const template = store.saveTemplateByDeviceRoomBoundary(held);
  expect(template.name).toBe(expected);
  // In the first two cases both sides are undefined: the empty template has no id, and no nameless
  // one was stored.
  expect(template.id).toBe(store.getRoomBoundaryTemplates().find(({ name }) => name === expected)?.id);
});

it('writes an import once, whatever its size, and keeps no more than anybody needs', () => {
  const rooms = (count: number, name = 'Room') =>
    Array.from({ length: count }, (_, number) => boundary(`${name} ${number}`));
  const writing = vi.spyOn(StorageService.prototype, 'setItem');
  // The second thousand repeats the first within one call, so new boundaries must also be compared
  // with those accepted just before them.
  expect(store.saveRoomBoundaryTemplates([...rooms(1_000), ...rooms(1_000)])).toHaveLength(1_000);
  expect(writing).toHaveBeenCalledOnce();
  // The count is checked before writing, so the list still has 1000 entries afterwards.
  expect(() => store.saveRoomBoundaryTemplates(rooms(1, 'Another'))).toThrow('No more than 1000');
  // An overlong name is sorted out before the count is checked, hence false and no error although
  // the list is full.
  expect(store.saveRoomBoundaryTemplate(boundary('x'.repeat(31)))).toBe(false);
  expect(names()).toHaveLength(1_000);
  vi.restoreAllMocks();
});

it('knows what a camera watches also on a full disk', () => {
  mkdirSync(join(folder, 'morvapallexconfig.json')); // no file can take its place
  expect(() => store.saveRoomBoundaryTemplate(boundary('Typed'))).toThrow();
  expect(store.saveTemplateByDeviceRoomBoundary(boundary('Read')).name).toBe('Read');
  // The failed save left nothing behind, while the boundary read from the camera is listed
  // although the file can't be written.
  expect(names()).toEqual(['Read']);
});

it('renames a template in its place, and removes it', () => {
  store.saveRoomBoundaryTemplate(boundary('Old'));
  const [template] = store.getRoomBoundaryTemplates();
  // Neither an empty name nor an unknown id may change anything.
  store.editRoomBoundaryTemplateName({ ...template, name: '' });
  store.editRoomBoundaryTemplateName({ ...template, name: 'Stranger', id: 'unknown' });
  expect(names()).toEqual(['Old']);
  store.editRoomBoundaryTemplateName({ ...template, name: 'New' });
  // Id and creation date outlast the new name.
  expect(store.getRoomBoundaryTemplates()).toEqual([{ ...template, name: 'New' }]);
  expect(store.removeRoomBoundaryTemplate('unknown')).toHaveLength(1);
  expect(store.removeRoomBoundaryTemplate(template.id!)).toEqual([]);
});

it('renames a room of any size that an older version has stored, but makes none so large', () => {
  const hall = { ...boundary('Hall', 900, 900), id: '1' };
  // Put directly into the storage, because saving would refuse 900 by 900.
  storage.setItem('roomBoundaryTemplates', [hall]);
  expect(store.editRoomBoundaryTemplateName({ ...hall, name: 'Aula' })).toBe(true);
  // The changed width makes it more than a renaming, so the limits apply and 901 is too large.
  expect(store.editRoomBoundaryTemplateName({ ...hall, name: 'Larger', width: 901 })).toBe(false);
  expect(store.getRoomBoundaryTemplates()).toEqual([{ ...hall, name: 'Aula' }]);
});

it('exports a file that it reads again, and other records beside its own', async () => {
  const file = join(folder, 'rooms.json');
  store.saveRoomBoundaryTemplate(boundary('Besprechung Süd'));
  const templates = store.getRoomBoundaryTemplates();
  expect(await files.exportTemplates(templates, file)).toBe(true);
  expect(await readFile(file, 'utf8')).toBe(JSON.stringify(templates));
  expect(await files.validateImportFile(file)).toEqual(templates);
  await writeFile(file, JSON.stringify([{ ...templates[0], color: 'red' }]));
  // Fields that the schema doesn't know come through the import unchanged.
  expect(await files.validateImportFile(file)).toEqual([{ ...templates[0], color: 'red' }]);
  await expect(files.exportTemplates(templates, '')).rejects.toThrow('File path is required.');
  await expect(files.exportTemplates(undefined!, file)).rejects.toThrow('Templates to export is required.');
});

it.each([
  ['a number too large', { width: 600.5 }],
  ['a name too long', { name: 'x'.repeat(31) }],
  ['a text for a number', { width: '250' }],
  ['no id', { id: undefined }],
])('takes nothing from a file with %s', async (_what, fault) => {
  const file = join(folder, 'rooms.json');
  // An empty name and an empty date pass, as the import asks only for text there.
  const record = { id: '1', templateCreationDate: '', ...boundary('') };
  await writeFile(file, JSON.stringify([record]));
  // Shows that the record alone is accepted, so the refusal below can only come from the one
  // changed field. It also shows that one bad record spoils the whole file.
  expect(await files.validateImportFile(file)).toEqual([record]);
  await writeFile(file, JSON.stringify([record, { ...record, ...fault }]));
  expect(await files.validateImportFile(file)).toBeUndefined();
});

it('sorts out what is there twice, or was there before', () => {
  const [a, b, c] = [boundary('a'), boundary('b'), boundary('c')];
  expect(files.filterUniqueTemplates([a, b, { ...a }, boundary('a', 251)])).toEqual([
    a,
    b,
    boundary('a', 251),
  ]);
  // One template that was there before doesn't count as multiple; the two in the next case do.
  expect(files.filterNewTemplatesToImport([a, b, c], [b])).toEqual({
    templatesToImport: [a, c],
    multipleExistingTemplates: false,
  });
  expect(files.filterNewTemplatesToImport([a, b, c], [b, c])).toEqual({
    templatesToImport: [a],
    multipleExistingTemplates: true,
  });
});
