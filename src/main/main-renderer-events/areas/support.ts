import { NpsFeedbackEvents, SoftphoneEvents } from '@shared/events';
import { type NpsService } from '../../services/feedback/nps.service';
import { type SoftphoneService } from '../../services/softphone/softphone.service';
import { type Handlers, reply } from '../handlers';

export interface SupportServices {
  feedback: NpsService;
  softphones: SoftphoneService;
}

export const supportHandlers = ({ feedback, softphones }: SupportServices): Handlers => ({
  [NpsFeedbackEvents.GetNpsCount]: () => feedback.updateTopBar(),
  [NpsFeedbackEvents.SetRating]: (deviceId) => feedback.setNpsRating(deviceId),
  [NpsFeedbackEvents.GetRatings]: reply([], () => feedback.getStoredNpsDevicesList().connectedDevices ?? []),
  [NpsFeedbackEvents.GetFeedbackActionEnabled]: reply(false, () => feedback.isFeedbackActionEnabled()),

  [SoftphoneEvents.GetServiceReady]: reply(false, () => softphones.getReadyState()),
  [SoftphoneEvents.SetPreference]: (setting) => softphones.choosePreference(setting),
  [SoftphoneEvents.SetPresence]: (setting) => softphones.choosePresence(setting),
  [SoftphoneEvents.GetData]: () => ({
    softphoneList: softphones.getSoftphoneUpdateList(),
    softphoneActiveList: softphones.getSoftphoneActiveList(),
  }),
});
