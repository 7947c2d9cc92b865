/*
 * Connects feedback, softphone and page logging events with their three services. Handlers wrapped
 * in `reply` name a plain default, an empty list or false, beside the function that reads the real
 * answer. The logging events share one method and differ only in the level that they pass.
 */
import { LoggingEvents, NpsFeedbackEvents, SoftphoneEvents } from '@shared/events';
import { type NpsService } from '../../services/feedback/nps.service';
import { type LoggingService } from '../../services/logging/logging.service';
import { type SoftphoneService } from '../../services/softphone/softphone.service';
import { type Handlers, reply } from '../handlers';

export interface SupportServices {
  feedback: NpsService;
  softphones: SoftphoneService;
  logging: Pick<LoggingService, 'page'>;
}

export const supportHandlers = ({ feedback, softphones, logging }: SupportServices): Handlers => ({
  // The answer is whatever `updateTopBar` returns, so asking for the count also runs that update.
  [NpsFeedbackEvents.GetNpsCount]: () => feedback.updateTopBar(),
  [NpsFeedbackEvents.SetRating]: (deviceId) => feedback.setNpsRating(deviceId),
  [NpsFeedbackEvents.GetRatings]: reply([], () => feedback.getStoredNpsDevicesList().connectedDevices),
  [NpsFeedbackEvents.GetFeedbackActionEnabled]: reply(false, () => feedback.isFeedbackActionEnabled()),

  [SoftphoneEvents.GetServiceReady]: reply(false, () => softphones.getReadyState()),
  [SoftphoneEvents.SetDeviceAttach]: (deviceId) => softphones.setDeviceHid(deviceId),
  [SoftphoneEvents.SetPreference]: (setting) => softphones.choosePreference(setting),
  [SoftphoneEvents.SetPresence]: (setting) => softphones.choosePresence(setting),
  // Both lists are read in one go and leave as one object, so the page needn't match the answers
  // of two requests.
  [SoftphoneEvents.GetData]: () => ({
    softphoneList: softphones.getSoftphoneUpdateList(),
    softphoneActiveList: softphones.getSoftphoneActiveList(),
  }),

  // The rest parameter gathers what the page sent into one array: the arguments 'a' and 1 arrive
  // as page('error', ['a', 1]). The other levels work alike.
  [LoggingEvents.LogError]: (...line) => logging.page('error', line),
  [LoggingEvents.LogWarn]: (...line) => logging.page('warn', line),
  [LoggingEvents.LogInfo]: (...line) => logging.page('info', line),
  [LoggingEvents.LogVerbose]: (...line) => logging.page('verbose', line),
  [LoggingEvents.LogDebug]: (...line) => logging.page('debug', line),
});
