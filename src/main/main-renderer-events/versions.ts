/*
 * Collects the versions of the program and of the parts it works with into one record of texts. A
 * module that can't be read, a device SDK without a version, a rejected query of the firmware
 * updater or an unset commit id gives 'n/a' in its own field and leaves the others as they are.
 */
import { type AppVersionInfo } from '@shared/models';
import { app } from 'electron';
import { createRequire } from 'node:module';
import { version as packageVersion } from '../../../package.json';

interface DeviceSdk {
  getSdkVersion(): string | undefined;
}

interface FirmwareUpdater {
  getFirmwareUpdaterVersion(): Promise<string>;
}

const unknown = 'n/a';

export const unknownVersions: AppVersionInfo = {
  appVersion: unknown,
  zorSdkVersion: unknown,
  uvcSdkVersion: unknown,
  nodeSdkVersion: unknown,
  fwuToolVersion: unknown,
  commitId: unknown,
};

export async function readVersions(
  deviceSdk: DeviceSdk,
  firmwareUpdater: FirmwareUpdater,
): Promise<AppVersionInfo> {
  return {
    appVersion: app.isPackaged ? app.getVersion() : `Unpackaged-${packageVersion}`,
    zorSdkVersion: deviceSdk.getSdkVersion() ?? unknown,
    uvcSdkVersion: versionOfModule('vidoraapi'),
    nodeSdkVersion: versionOfModule('@ostrel/morva-sdk'),
    fwuToolVersion: await firmwareUpdater.getFirmwareUpdaterVersion().catch(() => unknown),
    commitId: process.env.COMMIT_ID ?? unknown, // the build puts the text in its place
  };
}

/** The closed modules come with the installation, each in its own version. */
function versionOfModule(name: string): string {
  try {
    // Reads the module's description alone and doesn't run the module. One that isn't installed
    // makes the call throw, which ends in 'n/a'.
    const description = createRequire(__filename)(`${name}/package.json`) as { version: string };
    return description.version;
  } catch {
    return unknown;
  }
}
