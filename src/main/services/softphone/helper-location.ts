import { OS } from '@shared/models';
import { app } from 'electron';
import { join } from 'node:path';
import { environment } from '../../environments/environment';
import { type UtilityService } from '../platform/utility.service';

const INSTALLED_ON_WINDOWS = 'C:\\Program Files\\Morva\\Pallex6\\SoftphoneIntegrations.exe';
const BUNDLED_ON_MAC = 'spplugin/Morva Softphone Service.app/Contents/MacOS/Morva Softphone Service';

type Platform = Pick<UtilityService, 'currentOS' | 'fileExists' | 'getExecDirectory'>;

/** Where the helper should lie; none for a system that has no such program. */
export function locateSoftphoneHelper(platform: Platform): string | undefined {
  if (environment.softphoneHelperPath) return environment.softphoneHelperPath;
  switch (platform.currentOS) {
    case OS.Windows: {
      const beside = join(platform.getExecDirectory(), 'SoftphoneIntegrations.exe');
      return platform.fileExists(beside) ? beside : INSTALLED_ON_WINDOWS;
    }
    case OS.Mac:
      return join(`${app.getAppPath()}.unpacked`, BUNDLED_ON_MAC); // a program can't run inside the packed archive
    default:
      return undefined;
  }
}
