import { enumDeviceFeature, enumVideoMode } from '@shared/models';
import { type DevicesService } from '../devices/devices.service';
import { type CameraGuard } from './camera-guard';
import { type WhiteboardRequests } from './whiteboard/whiteboard-requests';

/** Shows all that the camera sees. */
const WIDEST = 1;

/**
 * Lets a camera stand still and show the whole room until it is put back. Nothing is changed before it is known how
 * everything was; what a first try has changed, a second one leaves.
 */
export async function showWholeRoom(
  camera: CameraGuard,
  devices: DevicesService,
  whiteboards: WhiteboardRequests,
): Promise<void> {
  const id = camera.deviceId;
  const hasWhiteboard = await devices.isFeatureSupported(id, enumDeviceFeature.Whiteboard);
  const [isWhiteboardOnMainStream, videoMode, zoom] = await Promise.all([
    hasWhiteboard && whiteboards.getWhiteboardOnMainStreamAsync(id),
    devices.getVideoModeAsync(id),
    devices.getZoomAsync(id),
  ]);
  await camera.keep({ ...(hasWhiteboard && { isWhiteboardOnMainStream }), videoMode, zoom });
  if (isWhiteboardOnMainStream)
    await camera.change(() => whiteboards.setWhiteboardOnMainStreamAsync(id, false));
  if (videoMode !== enumVideoMode.FULL_SCREEN)
    await camera.change(() => devices.setVideoModeAsync(id, enumVideoMode.FULL_SCREEN));
  if (zoom !== WIDEST) await camera.change(() => devices.setZoomAsync(id, WIDEST));
}
