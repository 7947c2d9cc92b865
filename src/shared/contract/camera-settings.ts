/*
 * Describes how camera methods share one request channel, `settings.VideoSettings`, yet answer on
 * a channel each. `cameraMethods` ties a method to its kind, its reply channel and, for the
 * compiler, its argument and answer types. The types and push rows further down are derived from
 * that table, so a new method needs an entry only there.
 */
import { settings, videoSettingsMethod as Method, videoSettingsMethodDone as Done } from '../events';
import {
  type ColorControlData,
  type enumColorControlPreset,
  type enumFramoraLatency,
  type enumPTZPreset,
  type ImageQualitySliderData,
  type PanTilt,
  type PanTiltLimits,
  type PanTiltRelativeAction,
  type VideoSliderData,
  type VideoSliderRange,
  type WhiteBalance,
  type ZoomRelativeAction,
} from '../models';
import { push, type PushUse, send } from './channel';

/**
 * `write` answers whether it went well, `read` the same and the data, `state` only whether something is on: a failure
 * looks like off.
 */
interface CameraMethod<Reply extends string, Argument, Answer extends unknown[]> {
  /**
   * Decides the shape of the answer: a `write` pushes [success], a `read` [success, data] and a
   * `state` [isOn].
   */
  readonly kind: 'write' | 'read' | 'state';
  readonly reply: Reply;
  /**
   * Never filled in at run time. It is optional so that the builders can leave it out, and exists
   * only to let `TypesOf` read the two types back.
   */
  readonly types?: { argument: Argument; answer: Answer };
}

/**
 * Two calls in a row, because TypeScript can't infer one type argument while another is written
 * out: the first call takes `Argument` by hand, the second infers the exact `Reply` from its
 * value.
 */
const write =
  <Argument>() =>
  <Reply extends Done>(reply: Reply): CameraMethod<Reply, Argument, [success: boolean]> => ({
    kind: 'write',
    reply,
  });

const read =
  <Data>() =>
  <Reply extends Done>(reply: Reply): CameraMethod<Reply, void, [success: boolean, data?: Data]> => ({
    kind: 'read',
    reply,
  });

/**
 * One call is enough here, as there is no type to write by hand.
 */
const state = <Reply extends Done>(reply: Reply): CameraMethod<Reply, void, [isOn?: boolean]> => ({
  kind: 'state',
  reply,
});

/** What can be asked of a camera on `settings.VideoSettings`. */
export const cameraMethods = {
  [Method.setPanTiltAsync]: write<PanTilt>()(Done.SetPanTilAsyncDone),
  [Method.getPanTiltAsync]: read<PanTilt>()(Done.GetPanTilAsyncDone),
  [Method.getPanTiltLimitsAsync]: read<PanTiltLimits>()(Done.GetPanTiltLimitsAsyncDone),
  [Method.getZoomLimitsAsync]: read<VideoSliderRange>()(Done.GetZoomLimitsAsyncDone),
  [Method.applyPTZPresetAsync]: write<enumPTZPreset>()(Done.ApplyPTZPresetAsyncDone),
  [Method.storePTZPresetAsync]: write<enumPTZPreset>()(Done.StorePTZPresetAsyncDone),
  [Method.getPtzDataAsync]: read<VideoSliderData[]>()(Done.GetPtzDataAsyncDone),
  [Method.setPtzDataAsync]: write<VideoSliderData[]>()(Done.SetPtzDataAsyncDone),
  [Method.getImageSettingsDataAsync]: read<ImageQualitySliderData[]>()(Done.GetImageSettingsDataAsyncDone),
  [Method.setContrastLevelAsync]: write<number>()(Done.SetContrastLevelAsyncDone),
  [Method.getContrastLevelAsync]: read<number>()(Done.GetContrastLevelAsyncDone),
  [Method.setBrightnessLevelAsync]: write<number>()(Done.SetBrightnessLevelAsyncDone),
  [Method.getBrightnessLevelAsync]: read<number>()(Done.GetBrightnessLevelAsyncDone),
  [Method.setSharpnessLevelAsync]: write<number>()(Done.SetSharpnessLevelAsyncDone),
  [Method.getSharpnessLevelAsync]: read<number>()(Done.GetSharpnessLevelAsyncDone),
  [Method.setSaturationLevelAsync]: write<number>()(Done.SetSaturationLevelAsyncDone),
  [Method.getSaturationLevelAsync]: read<number>()(Done.GetSaturationLevelAsyncDone),
  [Method.setWhiteBalanceAsync]: write<WhiteBalance>()(Done.SetWhiteBalanceAsyncDone),
  [Method.getWhiteBalanceAsync]: read<WhiteBalance>()(Done.GetWhiteBalanceAsyncDone),
  [Method.applyColorControlPresetAsync]: write<enumColorControlPreset>()(
    Done.ApplyColorControlPresetAsyncDone,
  ),
  [Method.storeColorControlPresetAsync]: write<enumColorControlPreset>()(
    Done.StoreColorControlPresetAsyncDone,
  ),
  [Method.setImageSettingsDataAsync]: write<ColorControlData>()(Done.SetImageSettingsDataAsyncDone),
  [Method.defaultVideoHDREnableAsync]: write<boolean>()(Done.DefaultVideoHDREnableAsyncDone),
  [Method.isDefaultVideoHDREnabledAsync]: state(Done.IsDefaultVideoHDREnabledAsyncDone),
  [Method.setPanTiltRelativeActionAsync]: write<PanTiltRelativeAction>()(
    Done.SetPanTiltRelativeActionAsyncDone,
  ),
  [Method.setZoomRelativeActionAsync]: write<ZoomRelativeAction>()(Done.SetZoomRelativeActionAsyncDone),
  [Method.videoHDREnableAsync]: write<boolean>()(Done.VideoHDREnableAsyncDone),
  [Method.isVideoHDREnabledAsync]: state(Done.IsVideoHDREnabledAsyncDone),
  [Method.setFramoraLatencyAsync]: write<enumFramoraLatency>()(Done.SetFramoraLatencyAsyncDone),
  [Method.getFramoraLatencyAsync]: read<enumFramoraLatency>()(Done.GetFramoraLatencyAsyncDone),
} satisfies Record<Method, unknown>;

type CameraMethods = typeof cameraMethods;
/**
 * An optional property's type includes undefined, which has to go before `argument` and `answer`
 * can be looked up.
 */
type TypesOf<M extends Method> = NonNullable<CameraMethods[M]['types']>;
export type CameraArgument<M extends Method> = TypesOf<M>['argument'];
export type CameraAnswer<M extends Method> = TypesOf<M>['answer'];

/**
 * Turns the table round, from methods to reply channels: `getZoomLimitsAsync` yields the key
 * `Done.GetZoomLimitsAsyncDone` with a push of [success: boolean, data?: VideoSliderRange].
 */
type Replies = { [M in Method as CameraMethods[M]['reply']]: PushUse<CameraAnswer<M>> };

/**
 * The second argument of the request picks the reply channel; a method that isn't in the table
 * gives undefined, hence the `?.`. The reply rows are built in a loop, and `Object.fromEntries`
 * forgets which key has which type, so the cast to `Replies` restores it. Nothing checks that cast
 * against the loop.
 */
export const cameraSettings = {
  [settings.VideoSettings]: send<[deviceId: string, method: Method, argument?: unknown]>().answeredOn(
    (_deviceId, method) => cameraMethods[method]?.reply,
  ),
  ...(Object.fromEntries(Object.values(cameraMethods).map(({ reply }) => [reply, push()])) as Replies),
};
