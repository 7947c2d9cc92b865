/*
 * Asks the firmware service which releases exist for a camera, and downloads one of them. A
 * download reads the list again, picks the release by its version and stores it in a work folder
 * made for it, so each download costs two requests.
 */
import { type FirmwareRelease } from '@shared/models';
import { join } from 'node:path';
import { type CameraApiDevice } from 'vidoraapi';
import { cleanUpFolder } from '../../helpers/file-helpers';
import { makeWorkFolder } from '../../helpers/work-folder';
import { checked } from '../cloud/checked';
import { addressBelow, answerOfService } from '../updates/firmware-info.service';
import { type HttpService } from '../cloud/http.service';

export interface ReleaseSources {
  readonly http: Pick<HttpService, 'get' | 'download'>;
  readonly appConfiguration: { readonly appDataFolder: string };
  readonly packageConfiguration: { readonly morvaConfiguration: { readonly firmwareEndpoint?: string } };
}

/**
 * Without prefix or padding: 255 becomes FF, and 10 becomes A.
 */
const hex = (id: number): string => id.toString(16).toUpperCase();

/** The firmware service, as it answers for cameras. */
export class CameraReleases {
  constructor(private readonly sources: ReleaseSources) {}

  async list({ pid, vid }: CameraApiDevice): Promise<FirmwareRelease[]> {
    const url = `${this.endpoint}/Firmware/${hex(pid)}?VendorId=${hex(vid)}`;
    return checked(answerOfService, await this.sources.http.get(url), 'The list of releases').releases;
  }

  async download(camera: CameraApiDevice, version: string, signal?: AbortSignal): Promise<string> {
    // Versions are compared as exact text, and an unknown one fails before a folder is made.
    const release = (await this.list(camera)).find((one) => one.version === version);
    if (!release) throw new Error('unknown firmware version');
    const { http, appConfiguration } = this.sources;
    const folder = await makeWorkFolder(appConfiguration.appDataFolder, 'firmware');
    const file = join(folder, 'video_fw');
    try {
      // Files lie below the endpoint without its version part: one ending in /api/v3 gives /api.
      // Only the first /v3 is taken out.
      const url = addressBelow(this.endpoint.replace('/v3', ''), release);
      await http.download(url, file, { signal, sha256: release.sha256 });
      return file;
    } catch (error) {
      // Also runs when the signal aborts the download. After a success the folder stays, and
      // removing it is up to the caller.
      await cleanUpFolder(folder);
      throw error;
    }
  }

  private get endpoint(): string {
    return this.sources.packageConfiguration.morvaConfiguration.firmwareEndpoint ?? '';
  }
}
