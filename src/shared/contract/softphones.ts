import { SoftphoneEvents } from '../events';
import { type MorvaAppSetting, type SoftphoneData } from '../models';
import { invoke, push, send } from './channel';

export const softphones = {
  [SoftphoneEvents.GetServiceReady]: send().answeredOn(SoftphoneEvents.GetServiceReadyComplete),
  [SoftphoneEvents.GetServiceReadyComplete]: push<[isReady: boolean]>(),
  [SoftphoneEvents.SetDeviceAttach]: send<[deviceId: string]>(),
  [SoftphoneEvents.SetPreference]: send<[setting: MorvaAppSetting]>(),
  [SoftphoneEvents.SetPresence]: send<[setting: MorvaAppSetting]>(),
  [SoftphoneEvents.GetData]: invoke<[], SoftphoneData>(),
  [SoftphoneEvents.SendData]: push<[data: SoftphoneData]>(),
};
