/*
 * Turns the camera's answers, arrays that start with a flag, into promises that resolve or reject.
 * Reading and writing both go through `ask`, which adds the channel and the device.
 */
import { type CameraAnswer, type CameraArgument } from '@shared/contract';
import { settings, videoSettingsMethod as Method } from '@shared/events';
import { type IpcWrapperService } from '../window/channels/ipc-wrapper.service';

/**
 * The type of an answer's second element without undefined, or never when the answer has another
 * shape.
 */
type DataOf<M extends Method> = CameraAnswer<M> extends [boolean, (infer Data)?] ? NonNullable<Data> : never;

/** The settings of one camera that the device SDK serves. What the camera refuses fails. */
export class CameraSettings {
  constructor(
    protected readonly ipc: Pick<IpcWrapperService, 'ask' | 'invoke'>,
    readonly deviceId: string,
  ) {}

  async write<M extends Method>(method: M, argument: CameraArgument<M>): Promise<void> {
    const [isDone] = await this.ask(method, argument);
    if (!isDone) throw new Error(`The camera refused ${Method[method]}`);
  }

  async read<M extends Method>(method: M): Promise<DataOf<M>> {
    const [isDone, data] = await this.ask(method);
    // Only undefined counts as no data: `[true, 0]` resolves with 0, while `[true]` rejects.
    if (!isDone || data === undefined) throw new Error(`The camera has no answer to ${Method[method]}`);
    return data as DataOf<M>;
  }

  /** A camera that can't tell has it off. */
  async isOn(method: Method.isVideoHDREnabledAsync | Method.isDefaultVideoHDREnabledAsync): Promise<boolean> {
    // Here the first element is the value itself, so a refusal and "off" look the same. A request
    // that rejects still rejects.
    const [isOn] = await this.ask(method);
    return Boolean(isOn);
  }

  private ask(method: Method, argument?: unknown): Promise<unknown[]> {
    return this.ipc.ask(settings.VideoSettings, this.deviceId, method, argument);
  }
}
