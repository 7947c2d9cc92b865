import type { DeviceType } from '@ostrel/morva-sdk';
import { RoomBoundaryEvents } from '@shared/events';
import { type RoomBoundaryTemplate } from '@shared/models';
import { messageOf } from '../../helpers/failures';
import { inTime } from '../../helpers/time';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';
import { type RoomBoundary } from './room-boundary-storage.service';

/** A camera that doesn't tell what it holds takes a new boundary all the same. */
const READING_MS = 3_000;

/** The room boundaries that cameras hold: one that they start with, and one that is in force. */
export class DetectionZoneDeviceService {
  constructor(
    private readonly devices: Pick<DevicesService, 'getDeviceType'>,
    private readonly logging: Pick<LoggingService, 'error'>,
  ) {}

  async getRoomBoundaryDefaultTemplate(deviceId: string): Promise<RoomBoundary> {
    return this.camera(deviceId).getRoomBoundaryDefaultAsync();
  }

  async setRoomBoundaryDefaultTemplate(deviceId: string, template: RoomBoundaryTemplate): Promise<void> {
    const { width = 0, depth = 0, name } = template;
    await this.write(deviceId, { width, depth, name }, RoomBoundaryEvents.SetRoomBoundaryDefaultTemplate);
  }

  async resetRoomBoundary(deviceId: string): Promise<boolean> {
    await this.write(deviceId, { width: 0, depth: 0, name: '' }, RoomBoundaryEvents.ResetRoomBoundary);
    return true;
  }

  private async write(deviceId: string, boundary: RoomBoundary, operation: string): Promise<void> {
    const camera = this.camera(deviceId);
    const reading = camera.getRoomBoundaryDefaultAsync().catch(() => undefined);
    const former = await inTime(READING_MS, reading, undefined);
    try {
      await camera.setRoomBoundaryDefaultAsync(boundary);
      await camera.setRoomBoundaryAsync(boundary).catch(async (error: unknown) => {
        // It would start with a boundary of which the user was told that it was refused.
        if (former) await camera.setRoomBoundaryDefaultAsync(former);
        throw error;
      });
    } catch (error) {
      const reason = messageOf(error) ?? error;
      this.logging.error('detection-zone-devices.service', operation, 'error occurred', reason);
      throw error;
    }
  }

  private camera(deviceId: string): DeviceType {
    const camera = this.devices.getDeviceType(deviceId);
    if (!camera) throw new Error(`Device type not found for deviceId ${deviceId}`);
    return camera;
  }
}
