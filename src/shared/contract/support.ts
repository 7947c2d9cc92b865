import { DiagnosticsEvents, EventsDescriptor, NpsFeedbackEvents } from '../events';
import { push, send } from './channel';

type DiagnosticsStep =
  'collecting' | 'packing' | 'packing-resources' | 'diag-reply-complete' | 'diag-reply-cancel';

type DiagnosticsCount =
  | 'diag-reply-log-increment'
  | 'diag-reply-log-total'
  | 'diag-reply-collecting-increment'
  | 'diag-reply-collecting-total';

export type DiagnosticsProgress = [step: DiagnosticsStep] | [step: DiagnosticsCount, count: number];

export const support = {
  [NpsFeedbackEvents.GetNpsCount]: send(),
  [NpsFeedbackEvents.SetNpsCount]: push<[unratedDevices: number]>(),
  [NpsFeedbackEvents.GetRatings]: send().answeredOn(EventsDescriptor.NpsDevicesChanged),
  [NpsFeedbackEvents.SetRating]: send<[deviceId: string]>(),
  [NpsFeedbackEvents.GetFeedbackActionEnabled]: send().answeredOn(NpsFeedbackEvents.FeedbackActionEnabled),
  [NpsFeedbackEvents.FeedbackActionEnabled]: push<[isEnabled: boolean]>(),

  [DiagnosticsEvents.CreateDiagnosticsReport]: send().answeredOn(
    DiagnosticsEvents.CreateDiagnosticsReportSaveDialogComplete,
  ),
  /** Empty when there will be no report. */
  [DiagnosticsEvents.CreateDiagnosticsReportSaveDialogComplete]: push<[filePath: string]>(),
  [DiagnosticsEvents.CreateDiagnosticsReportCancel]: send(),
  [DiagnosticsEvents.CreateDiagnosticsReportUpdate]: push<DiagnosticsProgress>(),
};
