/*
 * Checks that the browser's refusal to open a camera reaches the caller as the matching
 * `CameraError` code. The faked bridge lets the request through, and the faked `getUserMedia` then
 * rejects with the error name under test.
 */
import { TestBed } from '@angular/core/testing';
import { VideoStreamingEvents } from '@shared/events';
import { enumStreamRequest, enumStreamType } from '@shared/models';
import { installBridge } from '../../testing/fake-bridge';
import { enumCameraError } from './camera-errors';
import { StreamsService } from './streams.service';

const preview = { id: 'p', deviceId: '1', deviceName: 'Vidora', streamType: enumStreamType.Main };

describe('StreamsService', () => {
  afterEach(() => vi.unstubAllGlobals());

  it.each([
    ['is held by another program', 'NotReadableError', enumCameraError.DEVICE_OCCUPIED],
    ['is forbidden by the system', 'NotAllowedError', enumCameraError.DEVICE_UNAVAILABLE],
  ])('tells why a camera that %s gives no picture', async (_what, name, code) => {
    // With `OCCUPIED` or `ERROR` the service would throw before it ever asked the browser.
    installBridge({ [VideoStreamingEvents.RequestDeviceStream]: () => enumStreamRequest.READY });
    const mediaDevices = {
      enumerateDevices: async () => [{ kind: 'videoinput', label: 'Vidora', deviceId: 'v' }],
      getUserMedia: async () => {
        throw new DOMException('', name);
      },
    };
    vi.stubGlobal('navigator', { ...navigator, mediaDevices });
    const streams = TestBed.inject(StreamsService);

    // With a patience of 0 the first pause of 500 ms is already too long, so the first failure is
    // rethrown without a timer.
    const picture = streams.getStreamByDeviceId(preview, 0, new AbortController().signal);

    await expect(picture).rejects.toMatchObject({ code });
  });
});
