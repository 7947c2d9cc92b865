/*
 * Checks against a fake bridge that the setup window reports its camera as used once the window
 * data names it, and as no longer used when the window's component is destroyed.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { EventsDescriptor, EventsDescriptorDevice } from '@shared/events';
import { WindowType } from '@shared/models';
import { installBridge } from '../../../testing/fake-bridge';
import { WhiteboardSetupWindowComponent } from './whiteboard-setup-window.component';

it('keeps the camera for its user, also while there is no picture', async () => {
  const bridge = installBridge();
  TestBed.configureTestingModule({ providers: [provideRouter([])] });
  const page = TestBed.createComponent(WhiteboardSetupWindowComponent);
  const payload = { deviceId: '7', deviceName: 'Vidora 50' };
  bridge.push(EventsDescriptor.WindowDataUpdate, { type: WindowType.WhiteboardSetup, payload, children: [] });
  const used = () => bridge.sentOn(EventsDescriptorDevice.UseDevice);
  await vi.waitFor(() => {
    // Each retry runs change detection first, so that what depends on the pushed window data can
    // catch up.
    TestBed.tick();
    expect(used()).toEqual([['7', true]]);
  });
  page.destroy();
  expect(used().at(-1)).toEqual(['7', false]);
});
