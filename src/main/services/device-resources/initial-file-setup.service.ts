import { hiddenStorageSettingKeys, type MorvaAppSetting } from '@shared/models';
import { createWriteStream } from 'node:fs';
import { cp, mkdir, readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { type PassThrough } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { isMissing, move, plainName, removeFolder } from '../../helpers/file-helpers';
import { makeWorkFile, type WorkFile } from '../../helpers/work-folder';
import { type AppConfigurationService } from '../settings/app-configuration.service';
import { type LoggingService } from '../logging/logging.service';
import { type StorageService } from '../settings/storage.service';
import { type UtilityService } from '../platform/utility.service';

const source = 'InitialFileSetupService';
const settingKey = hiddenStorageSettingKeys.KEY_MANIFEST_COPIED_DEVICE_PIDS;

/** Folders whose names end so are templates: an archive is made of one when its device attaches. */
const TEMPLATE_ENDING = 'packaged';

const isTemplate = (name: string): boolean => name.endsWith(TEMPLATE_ENDING);
const productIdOf = (name: string): number => parseInt(name, 10);

/**
 * Brings the device resources that an installation ships to the device SDK, so that these devices need no download.
 */
export class InitialFileSetupService {
  private readonly initialDirectoryPath: string;

  constructor(
    private readonly storage: Pick<StorageService, 'getItem' | 'setItem'>,
    private readonly logging: Pick<LoggingService, 'log' | 'error'>,
    private readonly appConfiguration: Pick<AppConfigurationService, 'sdkResourcePath' | 'appDataFolder'>,
    utility: Pick<UtilityService, 'getExecDirectory'>,
  ) {
    this.initialDirectoryPath = join(utility.getExecDirectory(), 'sdkInitialResources');
  }

  /** Must end before the device SDK starts: it reads the copied files, and attaching devices are looked up in the list. */
  async copyInitialManifestFiles(): Promise<void> {
    this.setManifestCopiedDevicesPids([]); // what an earlier installation shipped may be gone
    const names = await this.shippedFolders();
    if (!names) return this.logging.log(source, 'Initial manifest directory does not exist');
    await this.prepareResourceFolder();
    if (names.length === 0) return this.logging.log(source, 'Initial resources directory is empty');

    const productIds: number[] = [];
    for (const name of names) if (await this.provide(name)) productIds.push(productIdOf(name));
    this.setManifestCopiedDevicesPids(productIds);
  }

  getManifestCopiedDevicesPids(): number[] {
    const text = this.storage.getItem<MorvaAppSetting>(settingKey)?.value;
    return JSON.parse(String(text || '[]')) as number[];
  }

  setManifestCopiedDevicesPids(productIds: readonly number[]): void {
    const setting = this.storage.getItem<MorvaAppSetting>(settingKey) ?? { key: settingKey, locked: false };
    this.storage.setItem(settingKey, { ...setting, value: JSON.stringify(productIds) });
  }

  /** Makes the resource archive for a device; whoever asked removes it after use. */
  async getPathToPreloadResource(productId: number, variant: string, fwVersion: string): Promise<WorkFile> {
    const template = await this.findTemplate(`${productId}_${variant}`);
    const version = plainName(fwVersion);
    const folder = template.replace('version_packaged', version);
    const shipped = join(this.initialDirectoryPath, template);
    const { ZipFile } = await import('yazl');
    return makeWorkFile(
      this.appConfiguration.appDataFolder,
      'resources',
      `${folder}.zip`,
      async (archive) => {
        const names = await readdir(shipped);
        const zip = new ZipFile();
        const output = zip.outputStream as PassThrough;
        zip.on('error', (error: Error) => output.destroy(error)); // a file that can't be read ends the archive
        for (const name of names)
          zip.addFile(join(shipped, name), `${folder}/${name.replace('_version_', `_${version}_`)}`);
        zip.end();
        await pipeline(output, createWriteStream(archive));
      },
    );
  }

  private async findTemplate(device: string): Promise<string> {
    const templates = (await readdir(this.initialDirectoryPath)).filter(isTemplate);
    const template =
      templates.find((name) => name === `${device}_version_${TEMPLATE_ENDING}`) ??
      templates.find((name) => name.startsWith(device));
    if (!template) throw new Error('Error in getPathToPreloadResource, file not found');
    return template;
  }

  private async shippedFolders(): Promise<string[] | undefined> {
    try {
      return await readdir(this.initialDirectoryPath);
    } catch (error) {
      if (isMissing(error)) return undefined;
      throw error;
    }
  }

  private async prepareResourceFolder(): Promise<void> {
    const folder = this.appConfiguration.sdkResourcePath;
    const created = await mkdir(folder, { recursive: true });
    if (created)
      this.logging.log(source, 'Target directory does not exist, new one to be created in %AppData%');
  }

  /** Whether the device SDK now has something for the product; what has failed is downloaded instead. */
  private async provide(name: string): Promise<boolean> {
    if (isTemplate(name)) return true;
    const shipped = join(this.initialDirectoryPath, name);
    const target = join(this.appConfiguration.sdkResourcePath, name);
    const beside = `${target}.new`;
    try {
      await removeFolder(beside);
      await cp(shipped, beside, { recursive: true });
      await removeFolder(target);
      await move(beside, target);
      return (await readdir(target)).length > 0;
    } catch (error) {
      this.logging.error(source, 'copyInitialManifestFiles', `could not copy ${name}`, error);
      return false;
    }
  }
}
