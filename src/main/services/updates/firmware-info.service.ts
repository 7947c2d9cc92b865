import { type FirmwareRelease } from '@shared/models';
import * as v from 'valibot';
import { nameOf } from '../cloud/addresses';
import { checked } from '../cloud/checked';
import { type DownloadOptions, type HttpService, NetworkError } from '../cloud/http.service';
import { type LoggingService } from '../logging/logging.service';

const SOURCE = 'FirmwareInfoService';

const language = v.object({ id: v.union([v.string(), v.number()]), value: v.string() });
const languages = v.nullish(v.array(language), []);
const region = v.object({ id: v.union([v.string(), v.number()]), name: v.string(), languages });

export const answerOfService = v.looseObject({
  deviceName: v.nullish(v.string(), ''),
  releases: v.array(
    v.looseObject({
      version: v.string(),
      childVersion: v.optional(v.string()),
      downloadUrl: v.optional(v.string()),
      fileName: v.optional(v.string()),
      sha256: v.optional(v.string()),
      languages,
      regionGroups: v.nullish(v.array(v.object({ regions: v.array(region) })), []),
    }),
  ),
});

/** What the maker's firmware service offers for a device. */
export interface FirmwareOffer {
  deviceName: string;
  /** The newest first. */
  releases: FirmwareRelease[];
}

/** Asks the maker's firmware service. */
export class FirmwareInfoService {
  constructor(
    private readonly http: Pick<HttpService, 'get' | 'download'>,
    private readonly logging: Pick<LoggingService, 'warn'>,
  ) {}

  async getFirmwareInfo(
    vendorId: number,
    productId: number,
    variant: string,
    baseUrl: string,
  ): Promise<FirmwareOffer> {
    const query = new URLSearchParams({ VendorId: vendorId.toString(16), VariantType: variant });
    const url = `${baseUrl}/v4/Firmware/${productId.toString(16)}?${query}`;
    try {
      return checked(answerOfService, await this.http.get(url), 'The list of releases');
    } catch (error) {
      this.logging.warn(SOURCE, 'getFirmwareInfo', nameOf(url), variant, error);
      throw error;
    }
  }

  /** @param isStreamFile for the large files of video bars, whose failure is worded with the status */
  async downloadFirmware(
    release: FirmwareRelease,
    filePath: string,
    baseUrl: string,
    isStreamFile = false,
    options: DownloadOptions = {},
  ): Promise<void> {
    try {
      const url = addressBelow(baseUrl, release);
      await this.http
        .download(url, filePath, { ...options, sha256: release.sha256 })
        .catch((error: unknown) => {
          if (!isStreamFile || !(error instanceof NetworkError)) throw error;
          throw new Error(`Failed to download file from ${nameOf(url)}. Status: ${error.statusCode}`, {
            cause: error,
          });
        });
    } catch (error) {
      if (!options.signal?.aborted) this.logging.warn(SOURCE, 'downloadFirmware', release.version, error);
      throw error;
    }
  }
}

/** The release names a path; it must not lead to another server. */
export function addressBelow(baseUrl: string, { downloadUrl, version }: FirmwareRelease): string {
  const url = baseUrl + downloadUrl;
  if (downloadUrl && URL.canParse(url) && new URL(url).origin === new URL(baseUrl).origin) return url;
  throw new Error(`Release ${version} names no file of ${nameOf(baseUrl)}`);
}
