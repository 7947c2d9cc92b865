/*
 * Reads a camera's pan, tilt and zoom as sliders and writes changed sliders back. Reading asks for
 * positions and limits one after another and joins them into three sliders in a fixed order; one
 * missing answer makes the whole read fail, so no partial list comes out. Writing finds the
 * sliders by their control, so their order doesn't matter.
 */
import { CameraControl, type VideoSliderData, type VideoSliderRange } from '@shared/models';
import { type DevicesService } from '../devices/devices.service';
import { known } from './known';

const slider = (
  control: CameraControl,
  currentValue: number,
  { min, max, stepSize }: VideoSliderRange,
  directions: string,
): VideoSliderData => ({
  control,
  currentValue,
  name: CameraControl[control],
  range: { min, max, stepSize },
  tooltip: `Adjusts the camera view ${directions}.`,
});

export async function readPanTiltZoom(devices: DevicesService, deviceId: string): Promise<VideoSliderData[]> {
  const { pan, tilt } = known(await devices.getPanTiltAsync(deviceId));
  const limits = known(await devices.getPanTiltLimitsAsync(deviceId));
  const zoom = known(await devices.getZoomAsync(deviceId));
  const zoomLimits = known(await devices.getZoomLimitsAsync(deviceId));
  return [
    slider(CameraControl.PAN, pan, limits.pan, 'left or right'),
    slider(CameraControl.TILT, tilt, limits.tilt, 'up or down'),
    slider(CameraControl.ZOOM, zoom, zoomLimits, 'in or out'),
  ];
}

/** Pan and tilt are one movement: one of them alone is not written. */
export async function writePanTiltZoom(
  devices: DevicesService,
  deviceId: string,
  sliders: readonly VideoSliderData[],
): Promise<void> {
  // Undefined means that no such slider was passed. The checks below compare with undefined
  // because 0 is a position too: pan 0 with tilt 5 is written.
  const valueOf = (control: CameraControl) => sliders.find((one) => one.control === control)?.currentValue;
  const pan = valueOf(CameraControl.PAN);
  const tilt = valueOf(CameraControl.TILT);
  const zoom = valueOf(CameraControl.ZOOM);
  if (pan !== undefined && tilt !== undefined) await devices.setPanTiltAsync(deviceId, { pan, tilt });
  // Sent after the movement has been accepted; when that rejects, the zoom is not written.
  if (zoom !== undefined) await devices.setZoomAsync(deviceId, zoom);
}
