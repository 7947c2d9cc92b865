import { type SerializedDevice, WindowType } from '@shared/models';
import { type IconName } from '../../controls/icon/icons';
import { noCameraController } from '../device-texts';

export interface WindowButton {
  readonly type: WindowType;
  readonly icon: IconName;
  readonly text: string;
  /** Why it can't be used now. */
  readonly obstacle?: string;
}

export interface CameraState {
  readonly isCameraControllerSupported: boolean;
  /** The camera composes its picture itself; then nobody else can steer it. */
  readonly isTiloraViewEnabled: boolean;
}

/** The windows that serve just this device. */
export function windowButtons(
  device: Pick<SerializedDevice, 'isZorDevice' | 'isNonZorDevice' | 'isMusicEqualizerSupported'>,
  { isCameraControllerSupported, isTiloraViewEnabled }: CameraState,
): WindowButton[] {
  const buttons: (WindowButton | false)[] = [
    // Only desk cameras are neither; old headsets are `isNonZorDevice`.
    !device.isZorDevice &&
      !device.isNonZorDevice && { type: WindowType.Vidora, icon: 'video', text: 'Video' },
    device.isZorDevice &&
      device.isMusicEqualizerSupported && { type: WindowType.MusicEqualizer, icon: 'volume', text: 'Audio' },
    isCameraControllerSupported && {
      type: WindowType.CameraController,
      icon: 'camera',
      text: 'Camera controller',
      obstacle: isTiloraViewEnabled ? noCameraController : undefined,
    },
  ];
  return buttons.filter((button) => !!button);
}
