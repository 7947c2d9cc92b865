/*
 * Checks how the camera's mode, picture-in-picture and the active preset affect each other.
 * `start` loads a `CameraFraming` from a fake camera, which records the requests it accepts and
 * throws for those named in `refused`.
 */
import { enumPTZPreset, enumVideoMode } from '@shared/models';
import { CameraFraming } from './camera-framing';

const { FRAMORA, FULL_SCREEN } = enumVideoMode;
const { DEFAULTS, PRESET1 } = enumPTZPreset;

async function start(camera: { mode: enumVideoMode; pip: boolean; isBlurred?: boolean }) {
  const asked: string[] = [];
  const refused = new Set<string>();
  const answer = async (what: string) => {
    // Throws before recording, so `asked` lists accepted requests only.
    if (refused.has(what)) throw new Error('No');
    asked.push(what);
  };
  const framing = new CameraFraming(
    {
      getVideoModeAsync: async () => camera.mode,
      getPictureInPictureAsync: async () => camera.pip,
      checkIsBackgroundBlurEnabled: async () => camera.isBlurred ?? false,
      setVideoModeAsync: (_id, mode) => answer(enumVideoMode[mode]),
      setPictureInPictureAsync: (_id, isOn) => answer(`pip ${isOn}`),
    },
    '1',
  );
  // With false, picture-in-picture and the background blur would not be read.
  await framing.load(true);
  const state = () => [framing.mode(), framing.isPipEnabled(), framing.activePreset()];
  return { framing, asked, refused, state };
}

describe('CameraFraming', () => {
  it('lets picture-in-picture and automatic framing end each other', async () => {
    const { framing, asked, state } = await start({ mode: FRAMORA, pip: false });
    // Picture-in-picture is switched first, then `hold` leaves FRAMORA for FULL_SCREEN. Choosing
    // FRAMORA again sets the mode before it ends picture-in-picture, which gives the four requests
    // in this order.
    await framing.switchPip(true);
    expect(state()).toEqual([FULL_SCREEN, true, DEFAULTS]);
    await framing.chooseMode(FRAMORA);
    expect(state()).toEqual([FRAMORA, false, DEFAULTS]);
    expect(asked).toEqual(['pip true', 'FULL_SCREEN', 'FRAMORA', 'pip false']);
  });

  it('leaves picture-in-picture to a background effect', async () => {
    const { framing, asked, state } = await start({ mode: FULL_SCREEN, pip: true, isBlurred: true });
    // The blur locks picture-in-picture, so this returns without a request, and the change of mode
    // leaves it on.
    await framing.switchPip(false);
    await framing.chooseMode(FRAMORA);
    expect(state()).toEqual([FRAMORA, true, DEFAULTS]);
    expect(asked).toEqual(['FRAMORA']);
  });

  it('shows what the camera does when it refuses', async () => {
    const { framing, refused, state } = await start({ mode: FRAMORA, pip: false });
    refused.add('FULL_SCREEN').add('pip true');
    // `hold` shows FULL_SCREEN before the camera has answered and goes back to FRAMORA when it
    // refuses. The two calls below change their signal only after the camera has accepted.
    await expect(framing.hold(PRESET1)).rejects.toThrow();
    await expect(framing.switchPip(true)).rejects.toThrow();
    await expect(framing.chooseMode(FULL_SCREEN)).rejects.toThrow();
    expect(state().slice(0, 2)).toEqual([FRAMORA, false]);
  });
});
