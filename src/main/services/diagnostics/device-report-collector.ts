import { basename, join } from 'node:path';
import { type Clock, within } from '../../helpers/time';
import { cleanUpFolder, plainName } from '../../helpers/file-helpers';
import { makeWorkFolder } from '../../helpers/work-folder';
import { type DeviceAdapter } from '../devices/device-adapter';
import { type DevicesService } from '../devices/devices.service';
import { type Collector } from './collector';
import { type DiagnosticsArchive } from './diagnostics-archive';
import { type DiagnosticsFolders } from './log-collectors';

/** How long a device may take to hand over its log. */
const TRANSFER_MS = 90_000;

/** Asks the devices that have a system of their own for its log, one after the other. */
export class DeviceReportCollector implements Collector {
  constructor(
    private readonly devices: Pick<
      DevicesService,
      'getAllDevices' | 'triggerDeviceDiagnostics' | 'getDeviceSystemLogs'
    >,
    private readonly paths: Pick<DiagnosticsFolders, 'appDataFolder' | 'deviceSystemLogOutputFileName'>,
    private readonly clock: Clock,
  ) {}

  async appendToArchive(archive: DiagnosticsArchive): Promise<void> {
    for (const [index, device] of [...this.devices.getAllDevices()].entries()) {
      if (archive.isOver) return;
      // Most devices have no such log, and say so by refusing.
      await this.append(archive, device, index).catch(() => undefined);
    }
  }

  private async append(archive: DiagnosticsArchive, device: DeviceAdapter, index: number): Promise<void> {
    const { deviceId, productId, variant } = device;
    await this.devices.triggerDeviceDiagnostics(deviceId);
    if (archive.isOver) return; // the device took its time
    // A folder for each: a device that is late writes into no other's log.
    const folder = await makeWorkFolder(this.paths.appDataFolder, 'device');
    try {
      const file = join(folder, basename(this.paths.deviceSystemLogOutputFileName));
      const transfer = this.devices.getDeviceSystemLogs(deviceId, file);
      if (await within(TRANSFER_MS, transfer, this.clock))
        await archive.addFileToDirectory(file, `DeviceLogs/${plainName(`${productId}_${variant}_${index}`)}`);
    } finally {
      await cleanUpFolder(folder);
    }
  }
}
