/*
 * Offers a plugged-in camera as a video input, with a view worked out from the model's ranges and
 * the remembered control states. The view is computed once per call, so a changed control shows
 * when the input is asked for again.
 */
import type { VideoInput } from '../../controls';
import {
  type CameraView,
  difference,
  inputLabel,
  middleOfRoom,
  position,
  viewOf,
} from '../../kit/camera-view';
import type { SimulatedCamera } from './camera';
import type { ControlName } from './model';
import type { PluggedIn, UsbPorts } from './usb-ports';

export function videoInputOf(ports: UsbPorts, plugged: PluggedIn): VideoInput {
  const { camera } = plugged;
  const { name, pid, vid } = camera.model;
  return {
    id: camera.path,
    label: inputLabel(name, vid, pid),
    isTaken: camera.isUsedElsewhere,
    view: viewOfCamera(camera),
    // Counts a viewer on the camera; the function that `film` returns takes it off again, so the
    // caller has to keep it.
    open: () => ports.film(plugged),
  };
}

function viewOfCamera({ model, state }: SimulatedCamera): CameraView {
  /** A camera that lacks a control stands in its middle. */
  const read = (name: ControlName, relate: typeof difference): number => {
    const range = model.controls[name];
    const control = state.controls[name];
    // The factory value is handed over as the reference. In automatic mode the remembered value is
    // ignored.
    return range && control && !control.autoEnabled ? relate(range, control.value, range.value) : 0;
  };
  // Zoom is a factor of the lowest value: with `min` 100 and a value of 250 it is 2.5. Without a
  // remembered value it is 1.
  const { ZOOM: range } = model.controls;
  return viewOf(
    middleOfRoom,
    {
      zoom: range ? (state.controls.ZOOM?.value ?? range.min) / range.min : 1,
      pan: read('PAN', position),
      tilt: read('TILT', position),
    },
    {
      brightness: read('BRIGHTNESS', difference),
      contrast: read('CONTRAST', difference),
      saturation: read('SATURATION', difference),
      warmth: read('WHITEBALANCE', difference),
    },
  );
}
