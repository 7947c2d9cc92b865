import { type FirmwareRelease } from '@shared/models';
import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import { type CameraApiDevice } from 'vidoraapi';
import { makeFirmwareFolder } from '../../helpers/firmware-folder';

export interface ReleaseSources {
  readonly http: {
    get<Answer>(url: string): Promise<Answer | undefined>;
    download(url: string, file: string, options: { signal?: AbortSignal }): Promise<number>;
  };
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
    const answer = await this.sources.http.get<{ releases: FirmwareRelease[] }>(url);
    if (!answer) throw new Error('The firmware service knows nothing of the camera');
    return answer.releases;
  }

  async download(camera: CameraApiDevice, version: string, signal?: AbortSignal): Promise<string> {
    const release = (await this.list(camera)).find((one) => one.version === version);
    if (!release) throw new Error('unknown firmware version');
    const { http, utility, appConfiguration } = this.sources;
    const folder = await makeFirmwareFolder(utility, appConfiguration);
    const file = join(folder, 'video_fw');
    try {
      await http.download(`${this.endpoint.replace('/v3', '')}${release.downloadUrl}`, file, { signal });
      return file;
    } catch (error) {
      await rm(folder, { recursive: true, force: true });
      throw error;
    }
  }

  private get endpoint(): string {
    return this.sources.packageConfiguration.morvaConfiguration.firmwareEndpoint ?? '';
  }
}
