/*
 * Maps the name of a standard folder or file to its place on this machine, or to undefined for an
 * unknown name. Places that lie within others are asked for through `path`, so they follow
 * whatever it answers.
 */
import type * as Electron from 'electron';
import { homedir, tmpdir } from 'node:os';
import { join } from 'node:path';
import { appDataFolder } from '../../kit/memory';

type Name = Parameters<Electron.App['getPath']>[0];

/** Where Electron puts things; those of the user's own are named as on Linux. */
export function defaultPath(name: string, appName: string, path: (name: Name) => string): string | undefined {
  const inHome = (folder: string) => () => join(homedir(), folder);
  const inUserData = (folder: string) => () => join(path('userData'), folder);
  // Functions, so that only the place asked for is worked out.
  const places: Record<string, () => string> = {
    home: homedir,
    appData: appDataFolder,
    userData: () => join(path('appData'), appName),
    sessionData: () => path('userData'),
    logs: inUserData('logs'),
    crashDumps: inUserData('Crashpad'),
    temp: tmpdir,
    exe: () => process.execPath,
    module: () => process.execPath,
    desktop: inHome('Desktop'),
    documents: inHome('Documents'),
    downloads: inHome('Downloads'),
    music: inHome('Music'),
    pictures: inHome('Pictures'),
    videos: inHome('Videos'),
  };
  // Without the check for own keys, a name such as `toString` would find an inherited function.
  return Object.hasOwn(places, name) ? places[name]() : undefined;
}
