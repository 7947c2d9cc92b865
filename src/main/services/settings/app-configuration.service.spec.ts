/*
 * Tests how the configuration finds and reads deployment files, with the folders for all users,
 * the program and the user below one temporary root. The tests put files there, build a new
 * service for a chosen system and compare its managed flag, address and token. A new service is
 * needed each time, because one instance reads the file only once. The mocked logging shows how
 * many errors were reported and that no file content slipped into them.
 */
import { OS } from '@shared/models';
import { app } from 'electron';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import os, { tmpdir } from 'node:os';
import { isAbsolute, join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { environment } from '../../environments/environment';
import { AppConfigurationService } from './app-configuration.service';
import { UtilityService } from '../platform/utility.service';

let root: string;
const logging = { info: vi.fn(), error: vi.fn() };

/** The system that the program believes to run on, with folders of its own below `root`. */
const systems = { windows: OS.Windows, linux: OS.Unknown };

function configure(system: keyof typeof systems = 'linux'): AppConfigurationService {
  // The value is set on this one instance, so the test doesn't depend on the system it runs on.
  const utility = Object.defineProperty(new UtilityService(), 'currentOS', { value: systems[system] });
  utility.getExecDirectory = () => join(root, 'program');
  const configuration = new AppConfigurationService(logging, utility);
  configuration.initialize();
  return configuration;
}

/**
 * In the order in which the service looks for them. The shared one is found only when the system
 * is Windows here.
 */
const files = {
  shared: 'all-users/Morva Pallex/morvapallex.xml',
  local: 'program/morvapallex.xml',
  user: 'user/morvapallex.json',
};

function put(file: keyof typeof files, text: string | Buffer): void {
  const path = join(root, files[file]);
  mkdirSync(join(path, '..'), { recursive: true });
  writeFileSync(path, text);
}

const xml = (content: string) =>
  `<?xml version="1.0"?><Configuration><Ondrix>${content}</Ondrix></Configuration>`;
const stateOf = ({ managedByOndrix, ondrixUrl, packageToken }: AppConfigurationService) => [
  managedByOndrix,
  ondrixUrl,
  packageToken,
];

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'deployment-'));
  vi.stubEnv('ALLUSERSPROFILE', join(root, 'all-users'));
  app.setPath('userData', join(root, 'user'));
  vi.clearAllMocks();
});
afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
  rmSync(root, { recursive: true, force: true });
});

it('runs on the defaults without a deployment file', () => {
  expect(stateOf(configure())).toEqual([false, environment.defaultOndrixUrl, 'QUIETMODEX']);
  expect(logging.error).not.toHaveBeenCalled();
});

// The files are added against the order of search, so each new one has to win over those already
// there.
it('reads the first file that exists and looks at no other', () => {
  // The mark at the beginning has to go before parsing, as JSON doesn't allow it.
  put('user', '\uFEFF{"PackageToken":"from-user","OndrixUrl":"https://user.example"}');
  expect(stateOf(configure('windows'))).toEqual([true, 'https://user.example', 'from-user']);

  put('local', xml('<PackageToken>from-local</PackageToken><OndrixUrl>https://local.example</OndrixUrl>'));
  expect(stateOf(configure('windows'))).toEqual([true, 'https://local.example', 'from-local']);

  put('shared', 'not xml');
  // A broken file still wins: the installation is managed with empty values, and the readable
  // files further down are not tried.
  expect(stateOf(configure('windows'))).toEqual([true, '', '']);
  expect(logging.error).toHaveBeenCalledTimes(2);
});

it('reads UTF-16, as PowerShell writes it', () => {
  const text = `\uFEFF${xml('<PackageToken>grüße</PackageToken><OndrixUrl>https://x.example</OndrixUrl>')}`;
  // The same text in both byte orders; swap16 exchanges the two bytes of each unit, the mark
  // included.
  for (const bytes of [Buffer.from(text, 'utf16le'), Buffer.from(text, 'utf16le').swap16()]) {
    put('local', bytes);
    expect(stateOf(configure('windows'))).toEqual([true, 'https://x.example', 'grüße']);
  }
});

it('offers the desktop for files while the documents are out of reach', () => {
  // Bound before the spy takes its place, so the mock can still ask for the other folders.
  const getPath = app.getPath.bind(app);
  vi.spyOn(app, 'getPath').mockImplementation((name) => {
    if (name === 'documents') throw new Error("Failed to get 'documents' path");
    return getPath(name);
  });
  expect(configure().defaultDiagnosticsOutputFileName).toBe(
    join(getPath('desktop'), 'Morva Pallex Diagnostic Report.zip'),
  );
});

it('takes no file of the working folder for the one of all users', () => {
  writeFileSync(join(root, 'morvapallex.xml'), xml('<PackageToken>x</PackageToken><OndrixUrl>y</OndrixUrl>'));
  // Without the variable, a path made from the bare file name would be relative and point into the
  // working folder.
  vi.stubEnv('ALLUSERSPROFILE', undefined);
  for (const currentOS of [OS.Unknown, OS.Windows]) {
    const utility = Object.defineProperty(new UtilityService(), 'currentOS', { value: currentOS });
    const asked = vi.spyOn(utility, 'fileExists');
    new AppConfigurationService(logging, utility).initialize();
    expect(asked.mock.calls.filter(([path]) => !isAbsolute(path))).toEqual([]);
  }
});

describe('a file that is there makes the installation managed', () => {
  // The last column counts logged errors: 1 for an empty address alone, 2 when parsing fails and
  // so leaves the address empty too. With the address missing, the token "t" is lost as well,
  // since both are stored together or not at all. Among the references, 9999999 is beyond the last
  // code point and "copy" is not one of the five known names, so both stay as written.
  it.each([
    ['blanks stay', '<PackageToken> a &amp; b </PackageToken><OndrixUrl>u</OndrixUrl>', 'u', ' a & b ', 0],
    [
      'references',
      '<PackageToken>&#43;&#x2b;&#9999999;&copy;</PackageToken><OndrixUrl>u</OndrixUrl>',
      'u',
      '++&#9999999;&copy;',
      0,
    ],
    ['an empty address', '<PackageToken>t</PackageToken><OndrixUrl/>', '', 't', 1],
    ['an address is missing', '<PackageToken>t</PackageToken>', '', '', 2],
    [
      'only the first element counts',
      '<a><OndrixUrl>1</OndrixUrl></a><OndrixUrl>2</OndrixUrl><PackageToken/>',
      '1',
      '',
      0,
    ],
    ['broken off', '<PackageToken>SECRET<', '', '', 2],
  ])('XML: %s', (_what, content, url, token, errors) => {
    put('local', xml(content));
    expect(stateOf(configure())).toEqual([true, url, token]);
    expect(logging.error).toHaveBeenCalledTimes(errors);
    // The calls are joined with the messages of their errors, so a parser that quotes the file
    // would be noticed.
    expect(logging.error.mock.calls.join()).not.toContain('SECRET');
  });

  // A readable file without a token gives undefined, while one that fails leaves the empty text
  // from the start.
  it.each([
    ['no token', '{"OndrixUrl":"u"}', 'u', undefined, 0],
    ['not JSON', '{"PackageToken":SECRET}', '', '', 2],
    ['no object', 'null', '', '', 2],
  ])('JSON: %s', (_what, text, url, token, errors) => {
    put('user', text);
    expect(stateOf(configure())).toEqual([true, url, token]);
    expect(logging.error).toHaveBeenCalledTimes(errors);
    expect(logging.error.mock.calls.join()).not.toContain('SECRET');
  });
});

// A missing or unreadable build number counts as 0 and so as older than Windows 11.
it.each([
  ['10.0.19042', true],
  ['10.0.22000', false],
  ['10.0', true],
  ['10.0.notanumber', true],
])('knows whether Windows %s is older than Windows 11: %s', (release, expected) => {
  vi.spyOn(os, 'release').mockReturnValue(release);
  expect(configure('windows').isWindows10OrEarlier).toBe(expected);
  expect(configure('linux').isWindows10OrEarlier).toBe(false);
});
