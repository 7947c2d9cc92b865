import { unreachable } from '../helpers/unreachable';

/** There is no cloud with pictures, documents and resources; devices show those that their SDK has. */
export class AssetService {
  downloadHiResDeviceImage = unreachable;
  getDeviceNamedAssetImagePath = unreachable;
  getRegulatoryCertificationUrl = unreachable;
  fetchDeviceResourceVersion = unreachable;
  downloadDeviceResourceZip = unreachable;
  cleanTemporaryFile(): void {}
}
