/*
 * Picks the lines that warn of a slow update, judged by how the device is connected and whether it
 * is an Android video bar; when neither case applies there is no warning.
 */
import { type DeviceUpdateRow } from '../device-update-row';

const overTheAir: readonly unknown[] = ['BT', 'NativeBT', 'NativeBLE'];

/** What users should know who expect to wait a few minutes. */
export function longUpdateWarning(
  device: Pick<DeviceUpdateRow, 'isBLEDevice' | 'connectionType' | 'isAndroidVideoBar'>,
): readonly string[] | undefined {
  // Both must hold: a BLE device on a connection type outside the list goes on to the next test.
  if (device.isBLEDevice && overTheAir.includes(device.connectionType))
    return [
      'It may take over 20 minutes to update using a Bluetooth connection.',
      'For a faster update, connect the Morva device to the computer using a USB-C cable.',
    ];
  if (device.isAndroidVideoBar)
    return [
      'This update may take up to 30 minutes',
      "Keep the device connected and powered on. Do not disconnect or turn it off during the update. You'll be notified when the update is complete.",
    ];
  return undefined;
}
