/** A call program on this computer. */
export interface SoftphoneIntegration {
  id: string;
  name: string;
  microsoft: boolean;
}

/** The last state of a call program, as the softphone helper words it. */
export interface SoftphoneStatus {
  softphoneIntegrationId: string;
  softphoneName: string;
  connected: boolean;
  [more: string]: unknown;
}

export interface SoftphoneData {
  softphoneList: SoftphoneStatus[];
  softphoneActiveList: SoftphoneIntegration[];
}
