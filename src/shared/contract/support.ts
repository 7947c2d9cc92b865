import { DiagnosticsEvents, EventsDescriptor, NpsFeedbackEvents } from '../events';
import { push, send } from './channel';

type DiagnosticsStep =
  'collecting' | 'packing' | 'diag-reply-complete' | 'diag-reply-cancel' | 'diag-reply-failed';

export type DiagnosticsProgress =
  [step: DiagnosticsStep] | [step: 'diag-reply-log-increment' | 'diag-reply-log-total', count: number];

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
