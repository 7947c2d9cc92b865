/**
 * Names for messages about feedback ratings and diagnostics reports, kept in two separate groups.
 */
export enum NpsFeedbackEvents {
  GetNpsCount = 'get-nps-count',
  SetNpsCount = 'set-nps-count',
  GetRatings = 'get-ratings',
  SetRating = 'set-rating',
  GetFeedbackActionEnabled = 'get-feedback-action-enabled',
  FeedbackActionEnabled = 'feedback-action-enabled',
}

/**
 * Save dialog completion, cancelling and updates have their own values, so a listener can tell
 * them apart.
 */
export enum DiagnosticsEvents {
  CreateDiagnosticsReport = 'create-diagnostics-report',
  CreateDiagnosticsReportSaveDialogComplete = 'create-diagnostics-report-savedialog-complete',
  CreateDiagnosticsReportCancel = 'create-diagnostics-report-cancel',
  CreateDiagnosticsReportUpdate = 'create-diagnostics-report-update',
}
