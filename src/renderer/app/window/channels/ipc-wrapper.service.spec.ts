/*
 * Tests the IPC wrapper against a fake bridge: when listeners end, which answer belongs to which
 * question, when waiting is given up, and what a failure looks like to the caller. Each test
 * installs its bridge before it uses the service, with handlers that play the service process.
 */
import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import {
  AppGeneralEvents,
  CameraGuardEvents,
  DialogEvents,
  EventsDescriptor,
  VideoStreamingEvents,
} from '@shared/events';
import { enumStreamType } from '@shared/models';
import { installBridge } from '../../../testing/fake-bridge';
import { IpcWrapperService } from './ipc-wrapper.service';

describe('IpcWrapperService', () => {
  it('ends a listener with the component that registered it, and by hand', () => {
    const bridge = installBridge();
    const heard: string[] = [];

    @Component({ template: '' })
    class Listening {
      /**
       * A field initializer runs in the component's injection context, so `on` finds this
       * component's `DestroyRef` without being given one.
       */
      readonly stop = inject(IpcWrapperService).on(EventsDescriptor.DeviceDettached, (id) => heard.push(id));
    }
    const [one, other] = [TestBed.createComponent(Listening), TestBed.createComponent(Listening)];

    bridge.push(EventsDescriptor.DeviceDettached, 'a');
    one.destroy();
    bridge.push(EventsDescriptor.DeviceDettached, 'b');
    other.componentInstance.stop();
    bridge.push(EventsDescriptor.DeviceDettached, 'c');

    // Both components hear 'a'; 'b' reaches only the second, as the first is destroyed; 'c' comes
    // after the second was stopped by hand.
    expect(heard).toEqual(['a', 'a', 'b']);
    expect(bridge.listenerCount(EventsDescriptor.DeviceDettached)).toBe(0);
  });

  it('gives each question its own answer', async () => {
    let version = 0;
    // The count goes up with each call, so two questions that shared one answer would show the
    // same version.
    installBridge({ [AppGeneralEvents.GetSdkVersion]: async () => [`4.${version++}`] });
    const ipc = TestBed.inject(IpcWrapperService);

    const answers = await Promise.all([
      ipc.ask(AppGeneralEvents.GetSdkVersion),
      ipc.ask(AppGeneralEvents.GetSdkVersion),
    ]);

    expect(answers).toEqual([['4.0'], ['4.1']]);
  });

  it('fails what nobody answers, each in its time, but lets a user think', async () => {
    // Has to come before the questions, because each one with a finite limit starts its timer at
    // once.
    vi.useFakeTimers();
    const nobody = () => new Promise<never>(() => undefined);
    const silent = [
      AppGeneralEvents.GetSdkVersion,
      CameraGuardEvents.PutCameraBack,
      DialogEvents.ShowSaveDialog,
      VideoStreamingEvents.RequestDeviceStream, // macOS may ask first whether the program may use the camera
    ];
    installBridge(Object.fromEntries(silent.map((channel) => [channel, nobody])));
    const ipc = TestBed.inject(IpcWrapperService);
    const failures: string[] = [];
    for (const answer of [
      ipc.ask(AppGeneralEvents.GetSdkVersion),
      ipc.invoke(CameraGuardEvents.PutCameraBack, '1'),
      ipc.invoke(DialogEvents.ShowSaveDialog, {}),
      ipc.invoke(VideoStreamingEvents.RequestDeviceStream, '1', enumStreamType.Main, 'preview'),
    ])
      void answer.catch(({ message }: Error) => failures.push(message));

    // An hour is far beyond the finite limits, so whatever is still silent afterwards has none.
    await vi.advanceTimersByTimeAsync(3_600_000);

    // The order follows the limits, not the calls: 5 s run out before 30 s, though the version was
    // asked for first. The save dialog and the stream are missing because their limit is Infinity.
    expect(failures).toEqual([
      'No answer to "put-camera-back" within 5000 ms',
      'No answer to "get-sdk-version" within 30000 ms',
    ]);
    vi.useRealTimers();
  });

  it("turns the bridge's record of a failure into an error that keeps its code", async () => {
    installBridge({
      // Rejects with a plain record, not an `Error`, so the check of the type below passes only if
      // the wrapper converts it.
      [EventsDescriptor.GetPackageId]: () => Promise.reject({ name: 'Error', message: 'busy', code: 14 }),
    });

    const failure = TestBed.inject(IpcWrapperService).invoke(EventsDescriptor.GetPackageId);

    await expect(failure).rejects.toBeInstanceOf(Error);
    await expect(failure).rejects.toMatchObject({ message: 'busy', code: 14 });
  });
});
