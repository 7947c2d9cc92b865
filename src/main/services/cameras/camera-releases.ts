import { type FirmwareRelease } from '@shared/models';
import { join } from 'node:path';
import { type CameraApiDevice } from 'vidoraapi';
import { cleanUp } from '../../helpers/file-helpers';
import { checked } from '../cloud/checked';
import { makeFirmwareFolder } from '../updates/firmware-folder';
import { addressBelow, answerOfService } from '../updates/firmware-info.service';
import { type HttpService } from '../cloud/http.service';

export interface ReleaseSources {
  readonly http: Pick<HttpService, 'get' | 'download'>;
  readonly appConfiguration: { readonly appDataFolder: string };
  readonly packageConfiguration: { readonly morvaConfiguration: { readonly firmwareEndpoint?: string } };
  readonly utility: { isMacOS(): boolean };
}

const hex = (id: number): string => id.toString(16).toUpperCase();

/** The firmware service, as it answers for cameras. */
export class CameraReleases {
  constructor(private readonly sources: ReleaseSources) {}

  async list({ pid, vid }: CameraApiDevice): Promise<FirmwareRelease[]> {
    const url = `${this.endpoint}/Firmware/${hex(pid)}?VendorId=${hex(vid)}`;
    return checked(answerOfService, await this.sources.http.get(url), 'The list of releases').releases;
  }

  async download(camera: CameraApiDevice, version: string, signal?: AbortSignal): Promise<string> {
    const release = (await this.list(camera)).find((one) => one.version === version);
    if (!release) throw new Error('unknown firmware version');
    const { http, utility, appConfiguration } = this.sources;
    const folder = await makeFirmwareFolder(utility, appConfiguration);
    const file = join(folder, 'video_fw');
    try {
      const url = addressBelow(this.endpoint.replace('/v3', ''), release);
      await http.download(url, file, { signal, sha256: release.sha256 });
      return file;
    } catch (error) {
      await cleanUp(folder);
      throw error;
    }
  }

  private get endpoint(): string {
    return this.sources.packageConfiguration.morvaConfiguration.firmwareEndpoint ?? '';
  }
}
