/*
 * Runs the equalizer window against a fake bridge that plays a slow headset, with fake timers in
 * place of real waiting. `open` builds the page, pushes the window data that names the device, and
 * returns helpers that move sliders, let time pass and read what was sent or shown. The timers
 * must be faked before `open` is called, because it already advances them.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { EventsDescriptor, EventsDescriptorDevice, WindowMessagingEventType } from '@shared/events';
import { type MusicEqualizerParam, WindowType } from '@shared/models';
import { installBridge } from '../../testing/fake-bridge';
import { frequencyLabel } from './frequency-label';
import { MusicEqualizerComponent } from './music-equalizer.component';

/**
 * Has to match the constant of the same name in the component, which is not exported.
 */
const AT_REST_MS = 300;

/** A headset that takes its time for each write, and may refuse it; the answer is the same. */
async function open({ gains = [2, 1, 0], writingMs = 100, refuses = false } = {}) {
  // The handlers read this object at each call, so a test can change the gains or the refusal
  // midway.
  const headset = { gains, refuses };
  const bridge = installBridge({
    [EventsDescriptorDevice.GetMusicEqualizer]: () =>
      headset.gains.map((currentGain, band): MusicEqualizerParam => {
        // Three gains give bands at 100, 1000 and 10000 hertz.
        return { centerFrequency: 100 * 10 ** band, currentGain, maxGain: 6 };
      }),
    [EventsDescriptorDevice.SetMusicEqualizer]: async (_id: string, wanted: number[]) => {
      await new Promise((resolve) => setTimeout(resolve, writingMs));
      // A refusal resolves like a success and leaves the gains alone, so it shows only when the
      // bands are read again.
      if (!headset.refuses) headset.gains = wanted;
    },
  });
  TestBed.configureTestingModule({ providers: [provideRouter([])] });
  const page = TestBed.createComponent(MusicEqualizerComponent);
  const root: HTMLElement = page.nativeElement;
  // Runs the timers and the promises between them, then lets Angular draw, so that the page is
  // current when a test reads it.
  const after = async (milliseconds: number) => {
    await vi.advanceTimersByTimeAsync(milliseconds);
    TestBed.tick();
  };
  const payload = { deviceId: '7', deviceName: 'Altus 75' };
  bridge.push(EventsDescriptor.WindowDataUpdate, { type: WindowType.MusicEqualizer, payload, children: [] });
  await after(0);

  const sliders = () => [...root.querySelectorAll('input')];
  return {
    bridge,
    headset,
    after,
    shown: () => sliders().map(({ valueAsNumber }) => valueAsNumber),
    written: () => bridge.sentOn(EventsDescriptorDevice.SetMusicEqualizer).map(([, wanted]) => wanted),
    text: () => root.textContent,
    move: (band: number, value: number) => {
      // Setting a value from code fires no event, so the test has to send `input` itself.
      sliders()[band].valueAsNumber = value;
      sliders()[band].dispatchEvent(new Event('input'));
    },
    press: (name: string) =>
      [...root.querySelectorAll('button')].find(({ textContent }) => textContent.includes(name))!.click(),
  };
}

describe('MusicEqualizerComponent', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => {
    // The component goes while the timers are still fake.
    TestBed.resetTestingModule();
    vi.useRealTimers();
  });

  it('writes once the sliders rest, and loses no movement, whenever it comes', async () => {
    const { after, move, written, headset, shown } = await open();
    for (const value of [2, 3, 4]) {
      move(0, value);
      // Each pause ends 1 ms before the sliders count as resting, so the wait starts over and
      // nothing is sent.
      await after(AT_REST_MS - 1);
    }
    move(1, -5);
    expect(written()).toEqual([]);
    await after(AT_REST_MS);
    move(2, 6); // the headset is still busy
    // 300 ms until the sliders rest, 100 ms for the second write, and 100 ms to spare.
    await after(AT_REST_MS + 200);
    expect(written()).toEqual([
      [4, -5, 0],
      [4, -5, 6],
    ]);
    expect([headset.gains, shown()]).toEqual([
      [4, -5, 6],
      [4, -5, 6],
    ]);
  });

  it('restores all bands, also one that has just been moved', async () => {
    const { after, move, press, written, shown } = await open();
    move(0, 5);
    press('Restore');
    // Long enough for the delayed write of the movement to come due as well; it must not send a
    // second time.
    await after(1000);
    expect([written(), shown()]).toEqual([[[0, 0, 0]], [0, 0, 0]]);
  });

  it('shows what the headset has when it refuses a change', async () => {
    const { after, move, shown, text, headset } = await open({ refuses: true });
    move(0, 5);
    await after(1000);
    expect(shown()).toEqual([2, 1, 0]);
    expect(text()).toContain('did not take the change');

    headset.refuses = false;
    move(0, 5);
    await after(1000);
    expect(shown()).toEqual([5, 1, 0]);
    expect(text()).not.toContain('did not take the change');
  });

  it('asks a headset again that gave no bands', async () => {
    const { after, press, shown, headset } = await open({ gains: [] });
    headset.gains = [3];
    press('Try again');
    await after(0);
    expect(shown()).toEqual([3]);
  });

  it('still sends the last movement when the window is closed at once', async () => {
    const { bridge, after, move, written } = await open();
    move(0, 5);
    // The movement has not rested for 300 ms, so only the close listener can have sent it.
    bridge.push(WindowMessagingEventType.RequestClose, 1);
    await after(0);
    expect(written()).toEqual([[5, 1, 0]]);
  });
});

it.each([
  [125, '125Hz'],
  [1000, '1kHz'],
  [2500, '2.5kHz'],
])('names %i hertz %s', (hertz, label) => {
  expect(frequencyLabel(hertz)).toBe(label);
});
