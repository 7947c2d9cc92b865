/*
 * Reads and writes the two room boundaries that a camera holds: the one it starts with and the one
 * in force. Setting and resetting take the same path, which changes the start boundary first and
 * the one in force second, and puts the first back when the second fails. A single change notes
 * the former value, writes the new one within a time limit and reads again when no answer came.
 * Failed changes are logged and thrown on; nothing is remembered between calls.
 */
import type { DeviceType } from '@ostrel/morva-sdk';
import { RoomBoundaryEvents } from '@shared/events';
import { type RoomBoundaryTemplate } from '@shared/models';
import { messageOf } from '../../helpers/failures';
import { type Clock, inTime, systemClock, within } from '../../helpers/time';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';
import { type RoomBoundary } from './room-boundary-storage.service';

/** A camera that doesn't tell what it holds takes a new boundary all the same. */
const READING_MS = 3_000;
/** All steps together take less time than a page waits for them. */
const WRITING_MS = 4_000;

/**
 * The storage service takes the same three values for a camera without a boundary, so a reset
 * camera is found to have none.
 */
const none: RoomBoundary = { width: 0, depth: 0, name: '' };

/** One of the two boundaries that a camera holds. */
interface Place {
  read(camera: DeviceType): Promise<RoomBoundary>;
  write(camera: DeviceType, boundary: RoomBoundary): Promise<void>;
}

/** With it the camera starts. */
const atStart: Place = {
  read: (camera) => camera.getRoomBoundaryDefaultAsync(),
  write: (camera, boundary) => camera.setRoomBoundaryDefaultAsync(boundary),
};
const inForce: Place = {
  read: (camera) => camera.getRoomBoundaryAsync(),
  write: (camera, boundary) => camera.setRoomBoundaryAsync(boundary),
};

/** The room boundaries that cameras hold. */
export class DetectionZoneDeviceService {
  constructor(
    private readonly devices: Pick<DevicesService, 'getDeviceType'>,
    private readonly logging: Pick<LoggingService, 'error'>,
    private readonly clock: Clock = systemClock,
  ) {}

  async getRoomBoundaryDefaultTemplate(deviceId: string): Promise<RoomBoundary> {
    return atStart.read(this.camera(deviceId));
  }

  async setRoomBoundaryDefaultTemplate(deviceId: string, template: RoomBoundaryTemplate): Promise<void> {
    // Only these three fields go to the camera, not the template's id or date. A missing measure
    // becomes 0.
    const { width = 0, depth = 0, name } = template;
    await this.write(deviceId, { width, depth, name }, RoomBoundaryEvents.SetRoomBoundaryDefaultTemplate);
  }

  async resetRoomBoundary(deviceId: string): Promise<boolean> {
    await this.write(deviceId, none, RoomBoundaryEvents.ResetRoomBoundary);
    return true;
  }

  /** Nothing may stay in the camera of which the user is told that it was refused. */
  private async write(deviceId: string, boundary: RoomBoundary, operation: string): Promise<void> {
    // Stands before the try: an unknown device is thrown to the caller without a log entry.
    const camera = this.camera(deviceId);
    try {
      const undo = await this.change(camera, atStart, boundary);
      // A failed change has already put back its own place, so only the start boundary is left to
      // undo here.
      await this.change(camera, inForce, boundary).catch(async (error: unknown) => {
        await undo();
        throw error;
      });
    } catch (error) {
      const reason = messageOf(error) ?? error;
      this.logging.error('detection-zone-devices.service', operation, 'error occurred', reason);
      throw error;
    }
  }

  /** Returns the way back. */
  private async change(
    camera: DeviceType,
    place: Place,
    boundary: RoomBoundary,
  ): Promise<() => Promise<void>> {
    // Undefined when the camera could not be read; undo then writes nothing, as there is no value
    // to go back to.
    const former = await this.read(camera, place);
    const undo = async () => {
      // A failure here is swallowed, so that the caller learns of the error that made the undo
      // necessary.
      if (former) await within(WRITING_MS, place.write(camera, former), this.clock).catch(() => false);
    };
    if (await within(WRITING_MS, place.write(camera, boundary), this.clock)) return undo;
    // Without an answer the camera may still have taken the boundary, so what it holds now
    // decides.
    const held = await this.read(camera, place);
    if (held && isSame(held, boundary)) return undo; // only the answer was lost
    await undo();
    throw new Error('The camera does not answer');
  }

  private async read(camera: DeviceType, place: Place): Promise<RoomBoundary | undefined> {
    return inTime(
      READING_MS,
      place.read(camera).catch(() => undefined),
      undefined,
      this.clock,
    );
  }

  private camera(deviceId: string): DeviceType {
    const camera = this.devices.getDeviceType(deviceId);
    if (!camera) throw new Error(`Device type not found for deviceId ${deviceId}`);
    return camera;
  }
}

/**
 * Exact, without rounding: 250 and 250.4 differ here.
 */
const isSame = (one: RoomBoundary, other: RoomBoundary): boolean =>
  one.width === other.width && one.depth === other.depth && one.name === other.name;
