import { PAGES, PICTURES } from '@shared/contract/addresses';
import { app, net } from 'electron';
import { realpath } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { isBelow } from '../../helpers/file-helpers';
import { pagesFolder } from '../../helpers/program-files';
import { type AppConfigurationService } from '../settings/app-configuration.service';

/**
 * What a page may load and run. It goes with each answer, since a worker follows the policy of its own file: without one
 * it would carry data out for a page that an attacker has taken over.
 */
const POLICY = [
  "default-src 'self'",
  "frame-src 'none'",
  "object-src 'none'",
  "style-src 'self' 'unsafe-inline'",
  `img-src 'self' data: ${PICTURES}`,
  "script-src 'self' 'wasm-unsafe-eval'",
].join('; ');

/** The script that starts a page. */
const START_SCRIPT = `${PAGES}/main.js`;

const pictureTypes = new Set(['.bmp', '.gif', '.ico', '.jpeg', '.jpg', '.png', '.svg', '.webp']);
const isPicture = (path: string): boolean => pictureTypes.has(extname(path).toLowerCase());

/** Gives the pages what they load: their own files, and pictures that lie on this computer. */
export class PageSourceService {
  /** From then on the first page is busy with itself for a while. */
  readonly firstPageStarts: Promise<void>;
  private tellStart = () => {};

  constructor(
    private readonly configuration: Pick<AppConfigurationService, 'sdkResourcePath'>,
    private readonly pages = pagesFolder,
  ) {
    this.firstPageStarts = new Promise((resolve) => (this.tellStart = resolve));
  }

  async answer(address: string): Promise<Response> {
    const answer = await this.load(address);
    answer.headers.set('content-security-policy', POLICY);
    if (address === START_SCRIPT) this.tellStart();
    return answer;
  }

  private async load(address: string): Promise<Response> {
    try {
      const file = await this.find(new URL(address));
      if (file) return await net.fetch(pathToFileURL(file).href, { bypassCustomProtocolHandlers: true });
    } catch {
      // No address, or no file: the page hears the same as for what it may not have.
    }
    return new Response(null, { status: 404 });
  }

  private async find({ protocol, host, pathname }: URL): Promise<string | undefined> {
    const path = decodeURIComponent(pathname);
    switch (`${protocol}//${host}`) {
      case PAGES:
        return realFile(join(this.pages, path === '/' ? 'index.html' : path), [this.pages]);
      case PICTURES:
        return this.findPicture(path.slice(1));
    }
  }

  private async findPicture(path: string): Promise<string | undefined> {
    const folders = [
      app.getAppPath(),
      app.getPath('userData'),
      app.getPath('temp'),
      this.configuration.sdkResourcePath,
    ];
    const file = isPicture(path) ? await realFile(path, folders) : undefined;
    return file && isPicture(file) ? file : undefined;
  }
}

/** The file without links, if it lies in one of the folders by its text and in truth. */
async function realFile(path: string, folders: string[]): Promise<string | undefined> {
  // Nobody looks up a path elsewhere: on Windows that alone would log in to the computer that it names.
  const folder = folders.find((one) => isBelow(one, path));
  if (!folder) return undefined;
  const [realFolder, file] = await Promise.all([realpath(folder), realpath(path)]);
  return isBelow(realFolder, file) ? file : undefined;
}
