import { Injectable } from '@angular/core';
import { EventsDescriptorDevice } from '@shared/events';
import { ChannelRequests } from '../window/channels/channel-requests';

/** The equalizer that a headset applies to music. The service process answers a refusal with an empty value. */
@Injectable({ providedIn: 'root' })
export class MusicEqualizerService extends ChannelRequests {
  readonly isMusicEqualizerSupported = this.invoking(EventsDescriptorDevice.IsMusicEqualizerSupported);
  readonly isMusicEqualizerEnabled = this.invoking(EventsDescriptorDevice.IsMusicEqualizerEnabled);
  readonly getEqualizerParameters = this.invoking(EventsDescriptorDevice.GetMusicEqualizer);

  async enableMusicEqualizer(enable: boolean, deviceId: string): Promise<void> {
    await this.ipc.invoke(EventsDescriptorDevice.EnableMusicEqualizer, deviceId, enable);
  }

  /** One gain for each band, in the order of the bands. */
  async setEqualizerParameters(gains: number[], deviceId: string): Promise<void> {
    await this.ipc.invoke(EventsDescriptorDevice.SetMusicEqualizer, deviceId, gains);
  }
}
