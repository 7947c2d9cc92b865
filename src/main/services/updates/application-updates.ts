import { type MorvaAppUpdateStatus } from '@shared/models';
import { app } from 'electron';
import * as v from 'valibot';
import { nameOf } from '../cloud/addresses';
import { checked } from '../cloud/checked';
import { type HttpService } from '../cloud/http.service';

const applicationDescription = v.object({
  version: v.string(),
  releaseNotes: v.optional(v.string(), ''),
  /** By `process.platform`. An address may be relative to that of the description. */
  installers: v.record(v.string(), v.object({ url: v.string(), sha256: v.optional(v.string()) })),
});

/** Newer versions of the application itself. */
export class ApplicationUpdates {
  status: MorvaAppUpdateStatus;
  /** Whether the cloud has told of the newest version. */
  isLookedUp = false;
  private sha256?: string;

  constructor(
    private readonly http: Pick<HttpService, 'get' | 'download'>,
    private readonly packageConfiguration: { readonly managementUrl: string },
  ) {
    const version = app.getVersion();
    this.status = {
      releaseNotes: '',
      downloadUrl: '',
      updateAvailable: false,
      currentVersion: version,
      latestVersion: version,
    };
  }

  async check(): Promise<void> {
    const address = `${this.packageConfiguration.managementUrl}/api/application`;
    const answer = checked(applicationDescription, await this.http.get(address), 'The newest version');
    const installer = answer.installers[process.platform];
    const { currentVersion } = this.status;
    this.isLookedUp = true;
    this.sha256 = installer?.sha256;
    this.status = {
      releaseNotes: answer.releaseNotes,
      downloadUrl: installer ? new URL(installer.url, address).href : '',
      updateAvailable: installer !== undefined && isNewer(answer.version, currentVersion),
      currentVersion,
      latestVersion: answer.version,
    };
  }

  /** Nothing but what is offered: any other address could carry something away. */
  async download(url: string, file: string): Promise<number> {
    const { updateAvailable, downloadUrl } = this.status;
    if (!updateAvailable || url !== downloadUrl)
      throw new Error('Only the installer that is offered is fetched');
    if (!isProtected(url)) throw new Error(`An installer is not taken from ${nameOf(url)}`);
    return this.http.download(url, file, { sha256: this.sha256 });
  }
}

const thisComputer = ['127.0.0.1', '[::1]', 'localhost'];

/** Nobody on the way can have changed what comes from there. */
function isProtected(url: string): boolean {
  const { protocol, hostname } = new URL(url);
  return protocol === 'https:' || (protocol === 'http:' && thisComputer.includes(hostname));
}

/** Compares number by number: 8.10 comes after 8.9. */
export const isNewer = (offered: string, installed: string): boolean =>
  offered.localeCompare(installed, 'en', { numeric: true }) > 0;
