/*
 * Fetches pictures, certificate addresses and resource archives of devices over HTTP. Pictures are
 * kept: both picture methods go through provide, which looks on the disk, then among the running
 * downloads, and only then asks for an address and loads. Archives go into a work file that
 * belongs to the caller, and so are loaded each time. What is requested passes through address
 * first, which needs the manifest endpoint of the package; the address of a certificate is handed
 * out as it came.
 */
import { access, mkdir } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import * as v from 'valibot';
import { nameOf } from '../cloud/addresses';
import { checked } from '../cloud/checked';
import { isMissing, plainName } from '../../helpers/file-helpers';
import { makeWorkFile, type WorkFile } from '../../helpers/work-folder';
import { type AppConfigurationService } from '../settings/app-configuration.service';
import { type HttpService } from '../cloud/http.service';
import { type LoggingService } from '../logging/logging.service';

const SOURCE = 'AssetService';

/** The list in which the certificates of a device are found. */
const CERTIFICATES = 'TYPE_APPROVAL';

/**
 * DeviceResources compares the message of an error with this text and then keeps the resources
 * that the device has. With another text here it would log an error and download them again.
 */
const NO_ADDRESS = 'No configuration URL available';

const asset = v.object({
  assetlist: v.object({ name: v.string() }),
  assetinfo: v.object({ url: v.string() }),
});

const LIMITS = {
  /** In bytes, of a picture or of all resources of a device. */
  file: 200_000_000,
  /** In milliseconds. A device is listed after its resources have come, or could have; a picture follows it. */
  resources: 30_000,
  picture: 10 * 60_000,
};

/** One that is incomplete costs nothing but itself. */
const deviceConfiguration = v.object({
  generalizedassets: v.nullish(
    v.pipe(
      v.array(v.unknown()),
      v.transform((entries) => entries.filter((entry) => v.is(asset, entry))),
    ),
  ),
});

/** Pictures, documents and resources of devices, from the maker's device configuration service. */
export class AssetService {
  /** Devices of one kind often attach together. */
  private readonly downloads = new Map<string, Promise<unknown>>();

  constructor(
    private readonly http: Pick<HttpService, 'get' | 'download'>,
    private readonly packageConfiguration: {
      readonly morvaConfiguration: { readonly manifestEndpoint: string };
    },
    private readonly appConfiguration: Pick<
      AppConfigurationService,
      'assetsResourceFolder' | 'appDataFolder'
    >,
    private readonly logging: Pick<LoggingService, 'warn'>,
    private readonly limits = LIMITS,
  ) {}

  /** Resolves the path of the picture, which is downloaded once. */
  async downloadHiResDeviceImage(
    productId: number,
    vendorId: number,
    variant?: string,
    firmwareVersion?: string,
  ): Promise<string> {
    const name = `${productId}_1280x1280.png`;
    // For 9303, 20-1C and 3.10.1 this is 9303_20-1C_3.10.1/9303_1280x1280.png below the folder of
    // the pictures. The firmware version picks the folder but isn't sent, so a new version loads
    // the picture again.
    const file = join(
      this.appConfiguration.assetsResourceFolder,
      folderOf(productId, variant, firmwareVersion),
      name,
    );
    try {
      const query = new URLSearchParams({ type: variant ?? '', vendorId: hex(vendorId) });
      await this.provide(file, () => this.address(`/v4/product/${hex(productId)}/image1280?${query}`));
      return file;
    } catch (error) {
      this.logging.warn(SOURCE, `No image for ${[productId, variant, firmwareVersion].join('_')}`, error);
      throw error;
    }
  }

  /** Resolves the path of the picture below the folder of the pictures. */
  async getDeviceNamedAssetImagePath(
    productId: number,
    variant: string,
    assetName: string,
    firmwareVersion?: string,
  ): Promise<string> {
    const path = join(
      folderOf(productId, variant, firmwareVersion),
      plainName(`${productId}_${assetName}.png`),
    );
    try {
      // The list is asked for in the callback, so a picture that is already on the disk costs no
      // request.
      await this.provide(join(this.appConfiguration.assetsResourceFolder, path), async () => {
        const assets = await this.fetchAssets(productId, variant, firmwareVersion);
        const url = assets?.find(({ assetlist }) => assetlist.name === assetName)?.assetinfo.url;
        if (!url) throw new Error('The device has no such asset');
        return this.address(url);
      });
      return path;
    } catch (error) {
      const device = [productId, variant, firmwareVersion].join('_');
      this.logging.warn(SOURCE, `Failed to get ${assetName} path for device ${device}:`, error);
      throw error;
    }
  }

  /** Nothing for a device that has no certificates. */
  async getRegulatoryCertificationUrl(
    productId: number,
    variant: string,
    firmwareVersion?: string,
  ): Promise<string | null> {
    try {
      const assets = await this.fetchAssets(productId, variant, firmwareVersion);
      // No list and no such entry both give null, while a failed request or an unusable answer
      // throws, so a caller can tell the two apart.
      return assets?.find(({ assetlist }) => assetlist.name === CERTIFICATES)?.assetinfo.url ?? null;
    } catch (error) {
      this.logging.warn(SOURCE, 'getRegulatoryCertificationUrl', error);
      throw new Error('No certification URL available', { cause: error });
    }
  }

  async fetchDeviceResourceVersion(...device: DeviceIdentity): Promise<unknown> {
    try {
      // The address is made inside the try, so a missing endpoint and a failed request reject with
      // the same text; the real reason is in the cause.
      return await this.http.get(this.address(`/v4/manifests/versions/${pathOf(...device)}`));
    } catch (error) {
      throw new Error(NO_ADDRESS, { cause: error });
    }
  }

  /** Doesn't take long. Whoever asked removes the file after use. */
  async downloadDeviceResourceZip(...device: DeviceIdentity): Promise<WorkFile> {
    const [productId, , variant, firmwareVersion] = device;
    const url = this.address(`/v4/manifests/packages/${pathOf(...device)}`);
    const name = `${productId}_${variant}_${firmwareVersion}_resources.zip`;
    return makeWorkFile(this.appConfiguration.appDataFolder, 'resources', name, (file) =>
      this.fetch(url, file, this.limits.resources),
    );
  }

  private async provide(file: string, find: () => string | Promise<string>): Promise<void> {
    if (await exists(file)) return;
    // From here until the download is entered in the map nothing is awaited. A second caller for
    // the same file therefore finds the entry, and doesn't start another download into it.
    const running = this.downloads.get(file);
    if (running) return void (await running);
    const download = (async () => {
      const url = await find();
      // Comes after find, so that no folder is left when the address can't be had.
      await mkdir(dirname(file), { recursive: true });
      await this.fetch(url, file, this.limits.picture);
    })();
    this.downloads.set(file, download);
    try {
      await download;
    } finally {
      // Also after a failure, so that the next caller tries again instead of getting the old
      // error.
      this.downloads.delete(file);
    }
  }

  private fetch(url: string, file: string, milliseconds: number): Promise<number> {
    const signal = AbortSignal.timeout(milliseconds);
    return this.http.download(url, file, { signal, largest: this.limits.file });
  }

  private async fetchAssets(productId: number, variant: string, firmwareVersion = '') {
    const pid = hex(productId).toUpperCase();
    const query = new URLSearchParams({ type: variant, firmwareVersion, pid });
    const answer = await this.http.get(this.address(`/v4/DeviceConfiguration?${query}`));
    // Gives undefined or null if the answer has no list, which is why callers use optional
    // chaining.
    return checked(deviceConfiguration, answer, 'The device configuration').generalizedassets;
  }

  /** Of a path below the service, or of what the service names itself. */
  private address(path: string): string {
    const { manifestEndpoint } = this.packageConfiguration.morvaConfiguration;
    if (!manifestEndpoint) throw new Error(NO_ADDRESS);
    if (path.startsWith('/')) return manifestEndpoint + path;
    const { protocol, origin, href } = new URL(path);
    // An https address passes whatever its host. Plain http passes just for the service's own
    // origin, which is scheme, host and port, so the same host on another port is refused.
    if (protocol !== 'https:' && origin !== new URL(manifestEndpoint).origin)
      throw new Error(`${nameOf(href)} isn't protected`);
    return href;
  }
}

type DeviceIdentity = [productId: number, vendorId: number, variant: string, firmwareVersion: string];

const hex = (id: number): string => id.toString(16);

/**
 * The vendor comes first here, though the tuple starts with the product: 9303 and 2830 give
 * b0e/2457/20-1C/3.10.1. Parts are encoded before they're joined, so a slash in a variant can't
 * add a level.
 */
const pathOf = (...[productId, vendorId, variant, firmwareVersion]: DeviceIdentity): string =>
  [hex(vendorId), hex(productId), variant, firmwareVersion].map(encodeURIComponent).join('/');

/**
 * Needs both; with one of them missing the result is empty, and join puts the picture directly
 * into the folder of the pictures.
 */
const folderOf = (productId: number, variant?: string, firmwareVersion?: string): string =>
  variant && firmwareVersion ? plainName(`${productId}_${variant}_${firmwareVersion}`) : '';

async function exists(file: string): Promise<boolean> {
  try {
    await access(file);
    return true;
  } catch (error) {
    // Other errors are thrown, since they don't show that a download is needed.
    if (isMissing(error)) return false;
    throw error;
  }
}
