import {
  type CertificateInfo,
  enumDeviceFeature,
  enumNetworkInterface,
  type NetworkAuthCredentials,
} from '@shared/models';
import { type DevicesService } from '../devices/devices.service';
import { type CameraGuardService } from './camera-guard.service';

/** By then the page that waits for it is still there to tell the user. */
const LIMIT_MS = 40_000;

/**
 * Gives a camera what it shows to a network that doesn't let everybody in. It takes that while the interface is off; on
 * whatever way this ends, the interface is switched on again: nobody could reach the camera, to set it up anew.
 */
export async function setUpNetwork(
  devices: DevicesService,
  guard: Pick<CameraGuardService, 'during'>,
  deviceId: string,
  certificates: CertificateInfo[],
  identity: NetworkAuthCredentials,
): Promise<void> {
  if (!devices.getDevice(deviceId)) throw new Error(`There is no device ${deviceId}`);
  // Firmware without this feature loses its connection for good when its interface is switched off and on.
  const { EthernetAuthenticationMSCHAPv2 } = enumDeviceFeature;
  if (!(await devices.isFeatureSupported(deviceId, EthernetAuthenticationMSCHAPv2))) return;
  const isWlan = identity.connectionType === enumNetworkInterface.WLAN;
  await guard.during(deviceId, isWlan ? { isWlanOn: true } : { isEthernetOn: true }, LIMIT_MS, async () => {
    const off = isWlan
      ? devices.enableWLANAsync(deviceId, false)
      : devices.enableEthernetAsync(deviceId, false);
    await off.catch(() => undefined); // the log has it, and some cameras take the login all the same
    await devices.setUpCertificateAuthentication(deviceId, certificates, identity);
  });
}
