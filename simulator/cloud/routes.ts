/*
 * Answers the cloud's requests: a table pairs a method and a path pattern with the function that
 * makes the answer. That function gets the cloud's state and the question, whose `path` holds what
 * the pattern captured, and returns data, a buffer or nothing; sending it is left to the caller.
 * Lists of releases and the file routes build their bytes with the same functions, so a checksum
 * in a list fits the download as long as the state stays the same between the two.
 */
import { createHash, randomUUID } from 'node:crypto';
import type { IncomingHttpHeaders } from 'node:http';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { resourceArchive } from './archives';
import type { Cloud } from './cloud';
import assets from './data/assets.json';
import { products } from './products';
import type { FirmwarePackage } from './shelf';

/** What can be in trouble by itself. */
export const subjects = [
  'configuration',
  'token',
  'application',
  'firmware',
  'files',
  'assets',
  'analytics',
  'media',
] as const;
/**
 * Taken from the list above, so that the type and the list that other files loop over can't drift
 * apart.
 */
export type Subject = (typeof subjects)[number];

export interface Question {
  /** Where the cloud is reached. */
  readonly address: string;
  /** What the route's path leaves open. */
  readonly path: readonly string[];
  readonly query: URLSearchParams;
  readonly headers: IncomingHttpHeaders;
  readonly body: Buffer;
}

/** A buffer goes out as a file, anything else as JSON; nothing means that there is no such thing. */
type Answer = (cloud: Cloud, question: Question) => unknown;

export interface Route {
  readonly subject: Subject;
  readonly method: 'GET' | 'POST';
  readonly path: RegExp;
  readonly answer: Answer;
}

const route = (subject: Subject, method: Route['method'], path: RegExp, answer: Answer): Route => ({
  subject,
  method,
  path,
  answer,
});

/**
 * The answers are function declarations, or arrows that read later constants only when called, so
 * the table can stand above them. A pattern that ends in `$` fits only a path without its query.
 */
export const routes: readonly Route[] = [
  route('configuration', 'GET', /^\/api\/packages\/(config|default)$/, packageConfiguration),
  route('token', 'GET', /^\/api\/clients\/token$/, giveClientToken),
  route('application', 'GET', /^\/api\/application$/, applicationVersion),
  route('files', 'GET', /^\/files\/application\/([\w.-]+)$/, (cloud, { path: [name] }) =>
    installer(cloud, name),
  ),

  route('firmware', 'GET', /^\/v[34]\/Firmware\/([0-9a-f]+)$/i, firmwareReleases),
  route('files', 'GET', /^\/files\/firmware\/([\w-]+)\/([\w.-]+)\.(?:zip|img)$/, firmwareFile),

  route('assets', 'GET', /^\/v4\/product\/([0-9a-f]+)\/image1280$/i, productPicture),
  route('assets', 'GET', /^\/v4\/DeviceConfiguration$/, deviceConfiguration),
  route('assets', 'GET', /^\/pictures\/([\w-]+)\.png$/, (_cloud, { path: [name] }) =>
    readPicture('cloud', name),
  ),
  route('assets', 'GET', /^\/v4\/manifests\/versions\//, (cloud) => cloud.resourceVersion),
  route('files', 'GET', /^\/v4\/manifests\/packages\//, (cloud) => resourceArchive(cloud.resourceVersion)),

  route('analytics', 'POST', /^\/api\/v2\/analytics\/([\w-]+)$/, takeAnalytics),
  route('media', 'POST', /^\/convert\/(bmp|wav)$/, convertMedia),
];

/** Whatever a test has put there, senseless entries included. */
function packageConfiguration({ configuration }: Cloud, { address }: Question): unknown {
  // Replacing in the JSON text reaches `{cloud}` at any depth, and the parsed copy leaves the
  // stored configuration with its placeholder.
  return JSON.parse(JSON.stringify(configuration).replaceAll('{cloud}', address));
}

function giveClientToken({ clientTokens }: Cloud) {
  const clientToken = randomUUID();
  clientTokens.push(clientToken);
  return { clientToken };
}

/** Addresses of files are signed. */
const signature = `signature=${randomUUID()}`;

/**
 * The checksum is taken from the bytes that the file route serves for that name. A new application
 * version changes both, so an answer fetched before a release no longer fits the file.
 */
function applicationVersion(cloud: Cloud, { address }: Question) {
  const { installers, ...version } = cloud.application;
  const described = Object.entries(installers).map(([system, name]) => {
    const sha256 = sha256Of(installer(cloud, name));
    return [system, { url: `${address}/files/application/${name}?${signature}`, sha256 }];
  });
  return { ...version, installers: Object.fromEntries(described) as Record<string, unknown> };
}

/**
 * Repeats name and version up to 300,000 bytes, so equal input gives equal bytes and the checksum
 * can be worked out again at any time.
 */
const installer = ({ application }: Cloud, name: string): Buffer =>
  Buffer.alloc(300_000, `${name} ${application.version} `);

/**
 * Packs each release just to tell its checksum; `pack` may give a buffer or a promise, hence the
 * `await`. The download address is relative here, unlike that of an installer.
 */
async function firmwareReleases({ firmware }: Cloud, { path: [productId], query }: Question) {
  // The id is hexadecimal, so `001f` asks for product 31; a missing variant is passed on as null.
  const name = firmware.find(parseInt(productId, 16), query.get('VariantType'));
  if (!name) return undefined;
  const { deviceName, format, pack } = products[name];
  const describe = async (release: FirmwarePackage) => ({
    version: release.version,
    releaseDate: release.releaseDate,
    childVersion: release.childVersion,
    fileName: `${name}_${release.version}.${format}`,
    downloadUrl: `/files/firmware/${name}/${release.version}.${format}?${signature}`,
    sha256: sha256Of(await pack(release)),
    languages: release.languages,
    regionGroups: release.regions.length ? [{ regions: release.regions }] : [],
  });
  return { deviceName, releases: await Promise.all(firmware.packagesOf(name).map(describe)) };
}

function firmwareFile({ firmware }: Cloud, { path: [name, version] }: Question) {
  // The name comes from the requested path, and a plain lookup would also find inherited members
  // such as `constructor`.
  if (!Object.hasOwn(products, name)) return undefined;
  const found = firmware.packagesOf(name).find((one) => one.version === version);
  return found && products[name].pack(found);
}

const sha256Of = (file: Buffer): string => createHash('sha256').update(file).digest('hex');

/** Found from the bundle as from the source. */
const simulator = join(__dirname, '../../simulator');

const readPicture = (owner: 'cloud' | 'devices', name: string): Promise<Buffer> =>
  readFile(join(simulator, owner, 'pictures', `${name}.png`));

function productPicture({ firmware }: Cloud, { path: [productId], query }: Question) {
  const name = firmware.find(parseInt(productId, 16), query.get('type'));
  // Cameras, too, take their product picture from the devices' folder.
  return name && readPicture('devices', products[name].picture);
}

function deviceConfiguration(_cloud: Cloud, { address }: Question) {
  const asset = (name: string, url: string) => ({ assetlist: { name }, assetinfo: { url } });
  return {
    generalizedassets: [
      { assetlist: { name: 'MANUAL' }, assetinfo: {} }, // still to be written
      asset('TYPE_APPROVAL', assets.certificate),
      ...Object.entries(assets.pictures).map(([name, file]) =>
        asset(name, `${address}/pictures/${file}.png`),
      ),
    ],
  };
}

function takeAnalytics(cloud: Cloud, { path: [kind], body }: Question) {
  // A body that isn't JSON throws before the push, so the list gets only records that could be
  // parsed.
  cloud.analytics.push({ kind, records: JSON.parse(body.toString()) as unknown[] });
  return '';
}

/** The letters that a file of the format begins with; devices look at them. */
const beginnings: Record<string, string> = { bmp: 'BM', wav: 'RIFF' };

/** The converted file is the one that was sent, but for its beginning. */
async function convertMedia(_cloud: Cloud, { path: [format], body, headers }: Question) {
  const type = headers['content-type'] ?? '';
  // `Response` serves as a parser for the multipart form. It needs the original content type,
  // because the boundary between the parts is told there.
  const form = await new Response(new Uint8Array(body), { headers: { 'content-type': type } }).formData();
  const sent = Buffer.from(await (form.get('file') as File).arrayBuffer());
  // The letters are put in front and nothing is cut off: 1,000 bytes sent for `wav` come back as
  // 1,004.
  return Buffer.concat([Buffer.from(beginnings[format]), sent]);
}
