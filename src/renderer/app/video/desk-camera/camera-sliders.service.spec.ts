/*
 * Tests the slider service against a fake bridge that plays the camera. The helper open sets up
 * the service, waits until the controls are loaded and returns the means to answer pending writes
 * one by one. That makes the time between a change and the camera's answer controllable, so the
 * tests can check what is sent, shown and saved while an answer is still due.
 */
import { TestBed } from '@angular/core/testing';
import { EventsDescriptor, EventsDescriptorControls, HybridSettingsEvents } from '@shared/events';
import { CameraControl, CameraPresetType, type SliderData, WindowType } from '@shared/models';
import { installBridge } from '../../../testing/fake-bridge';
import { CameraSlidersService } from './camera-sliders.service';

/**
 * The group follows from the order of the enum: controls below ZOOM belong to image quality, ZOOM
 * and those after it to PTZ. The cast allows for the fields left out here, such as name and range.
 */
const slider = (control: CameraControl, currentValue: number, more: Partial<SliderData> = {}) =>
  ({
    control,
    currentValue,
    group: control < CameraControl.ZOOM ? CameraPresetType.IMAGE_QUALITY : CameraPresetType.PTZ,
    autoEnabled: false,
    ...more,
  }) as SliderData;

/** A camera that answers each change when the test lets it. */
async function open({ isSilentLater = false } = {}) {
  // What the camera really holds, as opposed to what the service shows; a refused write leaves it
  // alone.
  const values = new Map([
    [CameraControl.BRIGHTNESS, 50],
    [CameraControl.PAN, 0],
  ]);
  const written: string[] = [];
  // The resolvers of writes still waiting, oldest first.
  const answers: ((isSet: boolean) => void)[] = [];
  // Becomes true after the first load, so that a camera that is silent later still lets open
  // finish.
  let isKnown = false;
  const bridge = installBridge({
    [HybridSettingsEvents.InitSliderData]: () => {
      if (isKnown && isSilentLater) return [[], []];
      const all = [...values].map(([control, value]) => slider(control, value));
      return [
        all.filter(({ group }) => group === CameraPresetType.IMAGE_QUALITY),
        all.filter(({ group }) => group === CameraPresetType.PTZ),
      ];
    },
    // Notes the write on arrival, then hangs until the test answers. The value is stored only on
    // acceptance, so a later read returns the old one after a refusal.
    [HybridSettingsEvents.SetSliderValue]: async (_id: string, control: CameraControl, value: number) => {
      written.push(`${CameraControl[control]} ${value}`);
      const isSet = await new Promise<boolean>((resolve) => answers.push(resolve));
      if (isSet) values.set(control, value);
      return [isSet];
    },
    [EventsDescriptorControls.CONTORLS_PTZ_SAVE]: () => {
      written.push('save');
      return [true];
    },
    // Brightness comes back as 42, a value no test sets, so it can only stem from the restore. The
    // PTZ channel below answers with no list at all.
    [EventsDescriptorControls.CONTORLS_CAMERA_RESTORE]: () => [[slider(CameraControl.BRIGHTNESS, 42)]],
    [EventsDescriptorControls.CONTORLS_PTZ_RESTORE]: () => [undefined],
  });
  const settings = TestBed.inject(CameraSlidersService);
  const setChildren = (children: number[]) =>
    bridge.push(EventsDescriptor.WindowDataUpdate, {
      type: WindowType.Vidora,
      payload: { deviceId: 'usb#1', deviceName: 'Vidora 20' },
      children,
    });
  // The first window data names the camera, which the service needs before it can load.
  setChildren([]);
  await vi.waitFor(() => expect(settings.part()?.step()).toBe('ready'));
  isKnown = true;
  const valueOf = (control: CameraControl) =>
    [...settings.cameraControls(), ...settings.ptzControls()].find((one) => one.control === control)
      ?.currentValue;
  // Settles the oldest pending write. The timeout then lets the promise callbacks run, including a
  // follow-up write or a new read, before the test goes on.
  const answer = async (isSet: boolean) => {
    answers.shift()!(isSet);
    await new Promise((resolve) => setTimeout(resolve));
  };
  return { settings, written, answer, valueOf, setChildren };
}

describe('CameraSlidersService', () => {
  it('sends as many positions of a slider as the camera can follow, and always the last', async () => {
    const { settings, written, answer, valueOf } = await open();
    for (const value of [1, 2, 3]) settings.setSliderValue(CameraControl.PAN, value);
    settings.setSliderValue(CameraControl.BRIGHTNESS, 60);
    // Each slider has its own write under way: PAN 2 and PAN 3 wait for PAN 1, but brightness
    // doesn't.
    expect(written).toEqual(['PAN 1', 'BRIGHTNESS 60']);

    await answer(true);
    await answer(true);
    // The first answer released PAN 3, the second settled brightness. PAN 2 was overtaken and is
    // never written.
    expect(written).toEqual(['PAN 1', 'BRIGHTNESS 60', 'PAN 3']);
    await answer(true);
    expect([valueOf(CameraControl.PAN), valueOf(CameraControl.BRIGHTNESS)]).toEqual([3, 60]);
  });

  it('saves no position but the last, however late the camera answers', async () => {
    const { settings, written, answer } = await open();
    for (const value of [1, 2]) settings.setSliderValue(CameraControl.PAN, value);
    // Not awaited yet, since saving waits for answers that the test still has to give.
    const saving = settings.savePTZControls();
    await answer(true);
    await answer(true);
    expect(await saving).toBe(true);
    // The save comes after PAN 2, so the camera stores the final position and not the one it was
    // passing through.
    expect(written).toEqual(['PAN 1', 'PAN 2', 'save']);
  });

  it('moves a slider back that the camera did not follow', async () => {
    const { settings, answer, valueOf } = await open();
    settings.setSliderValue(CameraControl.BRIGHTNESS, 60);
    expect(valueOf(CameraControl.BRIGHTNESS)).toBe(60);
    await answer(false);
    // The refusal caused a new read, and the camera still holds 50.
    expect(valueOf(CameraControl.BRIGHTNESS)).toBe(50);
  });

  it('leaves a slider to the user while another one moves back', async () => {
    const { settings, answer, valueOf } = await open();
    settings.setSliderValue(CameraControl.BRIGHTNESS, 60);
    settings.setSliderValue(CameraControl.PAN, 5);
    await answer(false);
    // The read after the refusal finds pan at 0 in the camera, yet 5 stays on show because its
    // write is still pending.
    expect([valueOf(CameraControl.BRIGHTNESS), valueOf(CameraControl.PAN)]).toEqual([50, 5]);
    await answer(true);
    expect(valueOf(CameraControl.PAN)).toBe(5);
  });

  it('keeps what is known when the preview opens, and when the camera tells no more', async () => {
    const { settings, answer, valueOf, setChildren } = await open({ isSilentLater: true });
    settings.setSliderValue(CameraControl.BRIGHTNESS, 60);
    // The same camera is announced again, now with a child window; the part must not fall back to
    // loading.
    setChildren([7]);
    await answer(false);
    // The refusal leads to a read that returns two empty lists. The service treats that as a
    // failure, so 60 remains although the camera didn't take it.
    expect([settings.part()?.step(), valueOf(CameraControl.BRIGHTNESS)]).toEqual(['ready', 60]);
  });

  it('shows what the camera restored, and tells when it restored nothing', async () => {
    const { settings, valueOf } = await open();
    expect(await settings.restoreCameraControls()).toBe(true);
    expect(valueOf(CameraControl.BRIGHTNESS)).toBe(42);
    expect(await settings.restorePTZControls()).toBe(false);
    // Without a restored list nothing is changed, and pan keeps its value.
    expect(valueOf(CameraControl.PAN)).toBe(0);
  });
});
