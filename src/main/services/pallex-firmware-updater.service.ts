/** What runs a firmware update: the maker's tool, or its double for development. */
export interface FirmwareUpdater {
  isFwuToolInstalledOnSystem(): boolean;
  getFirmwareUpdaterVersion(): Promise<string>;
  /** Resolves the tool's exit code. */
  updateFirmware(
    productId: number,
    imagePath: string,
    serialNumber: string | undefined,
    onProgress: (percent: number) => void,
    options?: unknown,
  ): Promise<number>;
}

const notFound = async (): Promise<never> => {
  throw new Error('The firmware updater tool cannot be found');
};

export class PallexFirmwareUpdaterService implements FirmwareUpdater {
  isFwuToolInstalledOnSystem = () => false;
  getFirmwareUpdaterVersion = notFound;
  updateFirmware = notFound;
}
