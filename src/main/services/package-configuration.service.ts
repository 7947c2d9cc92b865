/*
 * Holds empty settings and two subjects that no method here feeds; initialising changes nothing.
 */
import { type enumWLANProtocol, type ManagedDevice } from '@shared/models';
import { ReplaySubject } from 'rxjs';

/** The configuration of an installation that never reached its management service. */
export class PackageConfigurationService {
  readonly morvaConfiguration = {
    id: '',
    manifestEndpoint: '',
    firmwareEndpoint: '',
    managedDevices: [] as ManagedDevice[],
  };
  /**
   * Replays the latest value to a late subscriber; before a first value, a subscriber simply
   * waits.
   */
  readonly isPackageTokenValid = new ReplaySubject<boolean>(1);
  readonly isConfigServerError = new ReplaySubject<boolean>(1);

  async initialize(): Promise<void> {}

  getUnsecuredNetworkProtocols(): enumWLANProtocol[] {
    return [];
  }
}
