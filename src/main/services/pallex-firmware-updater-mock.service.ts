import { type FirmwareUpdater } from './pallex-firmware-updater.service';

/** Pretends to update, for developers without the tool. */
export class PallexFirmwareUpdaterServiceMock implements FirmwareUpdater {
  isFwuToolInstalledOnSystem = () => true;
  getFirmwareUpdaterVersion = async () => 'FWU-mock';
  updateFirmware = async () => 0;
}
