import { Injectable } from '@angular/core';
import { EventsDescriptor, WhiteboardEvents } from '@shared/events';
import { type WhiteboardPosition } from '@shared/models';
import { ChannelRequests } from '../../window/channels/channel-requests';

/** What can be asked of a camera about the whiteboard in its picture. */
@Injectable({ providedIn: 'root' })
export class WhiteboardRequests extends ChannelRequests {
  readonly getSensorRegionsAsync = this.invoking(EventsDescriptor.GetSensorRegions);
  readonly setWhiteboardPosition = this.telling(WhiteboardEvents.SetWhiteboardPosition);
  readonly getWhiteboardOnMainStreamAsync = this.asking(WhiteboardEvents.GetWhiteboardStreaming);
  readonly setWhiteboardOnMainStreamAsync = this.telling(WhiteboardEvents.SetWhiteboardStreaming);

  async getWhiteboardPosition(deviceId: string): Promise<WhiteboardPosition> {
    const [position, error] = await this.ipc.ask(WhiteboardEvents.GetWhiteboardPosition, deviceId);
    if (error || !position) throw new Error(error || 'The camera has no whiteboard position');
    return position;
  }

  /** A corner in a corner of the picture has not been set. */
  async getIsWhiteboardConfiguredAsync(deviceId: string): Promise<boolean> {
    const corners = Object.values(await this.getWhiteboardPosition(deviceId));
    return corners.some(({ x, y }) => x !== 0 && y !== 0);
  }
}
