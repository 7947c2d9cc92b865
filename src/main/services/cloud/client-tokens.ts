import { getPCname, getUsername } from '../analytics/system-info';
import { type ClientToken, type PackageToken } from './http.service';
import { type StorageService } from '../settings/storage.service';

/** By which the collector of analytics knows this user on this computer; it is fetched once and kept. */
export class ClientTokens {
  current: ClientToken = { clientTokenValue: '' };

  constructor(
    private readonly storage: Pick<StorageService, 'getSecret' | 'setSecret'>,
    private readonly packageToken: () => PackageToken,
    private readonly fetchToken: () => Promise<string>,
  ) {}

  /** Takes the stored one, if there is one. */
  async load(): Promise<void> {
    const stored = await this.storage.getSecret(this.key);
    if (stored) this.current = { clientTokenValue: stored };
    else await this.renew();
  }

  async renew(): Promise<void> {
    const clientTokenValue = await this.fetchToken();
    this.current = { clientTokenValue };
    void this.storage.setSecret(this.key, clientTokenValue);
  }

  private get key(): string {
    const { packageTokenValue } = this.packageToken();
    return [getUsername(true) || 'user', getPCname(true) || 'pc', packageTokenValue || 'id'].join('-');
  }
}
