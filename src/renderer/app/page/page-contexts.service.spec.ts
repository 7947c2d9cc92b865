/*
 * Pushes events through a fake bridge and checks where the window ends up: at an address, at
 * another device, or with a dongle to search with. Each test begins with start, which brings the
 * listeners into being and waits until the devices are known. The outcomes are polled for, because
 * navigation and the question about unsaved edits both finish later than the push that causes
 * them.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { AppGeneralEvents, EventsDescriptor } from '@shared/events';
import { type DeviceAdapter } from '@shared/models';
import { installBridge } from '../../testing/fake-bridge';
import { DevicesService } from '../devices/devices.service';
import { UnsavedEditsService } from '../window/unsaved-edits.service';
import { PageContextsService } from './page-contexts.service';

/**
 * Stands behind a wildcard route, so that the router accepts whatever address it is led to.
 */
@Component({ template: '' })
class Page {}

describe('A page context', () => {
  async function start() {
    const attached = ['1', '2'].map((deviceId) => ({ deviceId }) as DeviceAdapter);
    const bridge = installBridge({ [EventsDescriptor.RequestConnectedDevices]: () => attached });
    TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', component: Page }])] });
    // The listeners are registered in the constructor, so a push before this line would reach
    // nobody.
    TestBed.inject(PageContextsService);
    const devices = TestBed.inject(DevicesService);
    await vi.waitFor(() => expect(devices.listing()).toBe('known'));
    return { bridge, devices };
  }

  it('leads to its page', async () => {
    const { bridge } = await start();
    bridge.push(EventsDescriptor.ShowSettingsPage);
    await vi.waitFor(() => expect(TestBed.inject(Router).url).toBe('/settings'));
  });

  it('shows another device only if the user lets go of unsaved edits', async () => {
    const { bridge, devices } = await start();
    devices.setCurrentDevice('1');
    // The user refuses the first time and agrees the second, so the same push has two outcomes.
    const answers = [false, true];
    const asked = vi.fn(async () => answers.shift()!);
    TestBed.inject(UnsavedEditsService).protect(asked);

    bridge.push(AppGeneralEvents.ShowDevice, '2');
    // Waiting for the question proves that the event has come through; device 1 would also be
    // current if nothing had happened.
    await vi.waitFor(() => expect(asked).toHaveBeenCalledTimes(1));
    expect(devices.currentDevice()?.deviceId).toBe('1');

    bridge.push(AppGeneralEvents.ShowDevice, '2');
    await vi.waitFor(() => expect(devices.currentDevice()?.deviceId).toBe('2'));
  });

  it('searches with the dongle that the pairing page was opened for', async () => {
    const { bridge, devices } = await start();
    bridge.push(EventsDescriptor.ShowPairingPage, '1');
    await vi.waitFor(() => expect(devices.dongleToSearchWith()).toBe('1'));
  });
});
