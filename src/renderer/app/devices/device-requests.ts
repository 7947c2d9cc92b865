import {
  DeviceManagementEvents,
  EventsDescriptor,
  EventsDescriptorDevice,
  NetworkAuthenticationEvents,
  RoomBoundaryEvents,
  Scenara,
  VideoModeEvents,
  WhiteboardEvents,
} from '@shared/events';
import {
  type CertificateInfo,
  type MorvaDeviceSetting,
  type NetworkAuthCredentials,
  type SerializedDevice,
  type WhiteboardPosition,
  type WlanCredentials,
  type WlanNetwork,
  deviceSettingGuids,
  enumWLANConnectionStatus,
  enumWizardMode,
} from '@shared/models';
import { ReplaySubject, Subject } from 'rxjs';
import { ChannelRequests } from '../channels/channel-requests';

/**
 * What can be asked of a device, a row for each question. The channels give the types of arguments and results;
 * `@shared/contract` tells them.
 */
export abstract class DeviceRequests extends ChannelRequests {
  readonly isFeatureSupported = this.invoking(EventsDescriptor.IsFeatureSupported);
  readonly getDeviceOnboardingSupport = this.invoking(EventsDescriptorDevice.OnboardingSupport);
  /** The path of the picture, or "FILE_NOT_FOUND". */
  readonly getDeviceNamedAssetUrl = this.invokingWith(
    EventsDescriptorDevice.GetDeviceAssetImagePath,
    'deviceId',
    'assetName',
  );
  readonly getDeviceSetting = this.invokingWith(
    EventsDescriptorDevice.GetDeviceSettingDetails,
    'deviceId',
    'settingId',
  );
  readonly getIsImageUploadSupported = this.asking(DeviceManagementEvents.GetDeviceIsImageUploadSupported);
  readonly getIsRingtoneUploadSupported = this.asking(
    DeviceManagementEvents.GetDeviceIsRingtoneUploadSupported,
  );

  readonly getDevicePasswordProtection = this.asking(DeviceManagementEvents.GetDevicePasswordProtection);
  readonly getDevicePasswordValidation = this.asking(DeviceManagementEvents.GetDevicePasswordValidation);
  readonly setDeviceName = this.ordering(DeviceManagementEvents.SetDeviceName);
  readonly setDeviceWizardMode = this.telling(DeviceManagementEvents.SetDeviceWizardMode);
  readonly validateOndrixUrl = this.invokingWith(
    EventsDescriptorDevice.ValidateDeviceOndrixUrl,
    'deviceId',
    'url',
    'proxySettings',
    'rootCertificate',
  );
  readonly isRemoteManagementEnabled = this.invoking(EventsDescriptor.GetIsRemoteManagementEnabled);

  readonly getSupportedAuthentication = this.invokingWith(
    NetworkAuthenticationEvents.GetNetworkSupportedAuthentication,
    'deviceId',
    'connectionType',
  );
  readonly getNetworkAuthenticationModeAsync = this.invokingWith(
    NetworkAuthenticationEvents.GetNetworkAuthenticationModeAsync,
    'deviceId',
    'connectionType',
  );
  readonly getNetworkStatus = this.invokingWith(
    NetworkAuthenticationEvents.GetNetworkStatusAsync,
    'deviceId',
    'networkInterface',
  );
  readonly setUpCertificateAuthentication = this.invokingWith(
    NetworkAuthenticationEvents.SetUpCertificateAuthentication,
    'deviceId',
    'certificateInfo',
    'networkCertCredentials',
  );
  readonly getCertificateSigningRequest = this.invokingWith(
    NetworkAuthenticationEvents.GetCertificateSigningRequest,
    'deviceId',
    'certificateType',
  );
  readonly getConnectedWlanConfig = this.invokingWith(
    NetworkAuthenticationEvents.GetConnectedWlanConfig,
    'deviceId',
  );
  readonly getUnsecuredNetworkProtocols = this.invoking(
    NetworkAuthenticationEvents.GetUnsecuredNetworkProtocols,
  );
  /** The networks arrive on `onWLANScanResultEvent`. */
  readonly startWLANScan = this.sending(NetworkAuthenticationEvents.StartWLANScan);
  readonly resetWLANInterface = this.sending(NetworkAuthenticationEvents.ResetWLANInterface);

  readonly getDeviceStreamingStatus = this.asking(DeviceManagementEvents.GetDeviceStreamingStatus);
  readonly getVideoStreamName = this.invokingWith(
    EventsDescriptorDevice.GetVideoStreamName,
    'deviceId',
    'streamType',
  );
  readonly getSensorRegionsAsync = this.invoking(EventsDescriptor.GetSensorRegions);
  readonly getVideoModeAsync = this.invoking(VideoModeEvents.GetVideoMode);
  readonly setVideoModeAsync = this.telling(VideoModeEvents.SetVideoMode);
  readonly getZoomAsync = this.asking(VideoModeEvents.GetZoom);
  readonly setZoomAsync = this.telling(VideoModeEvents.SetZoom);
  readonly getPictureInPictureAsync = this.asking(VideoModeEvents.GetPip);
  readonly setPictureInPictureAsync = this.telling(VideoModeEvents.SetPip);
  readonly setWhiteboardPosition = this.telling(WhiteboardEvents.SetWhiteboardPosition);
  readonly getWhiteboardOnMainStreamAsync = this.asking(WhiteboardEvents.GetWhiteboardStreaming);
  readonly setWhiteboardOnMainStreamAsync = this.telling(WhiteboardEvents.SetWhiteboardStreaming);
  readonly getScenaraMode = this.invokingWith(Scenara.GetScenaraMode, 'deviceId');
  readonly setPanoForSingleStreamMode = this.invokingWith(
    Scenara.SetPanoForSingleStream,
    'deviceId',
    'enable',
  );
  readonly getPanoForSingleStreamModeEnabled = this.invokingWith(
    Scenara.GetPanoForSingleStreamEnabled,
    'deviceId',
  );

  readonly getRoomBoundaryDefaultTemplate = this.invokingWith(
    RoomBoundaryEvents.GetRoomBoundaryDefaultTemplate,
    'deviceId',
  );
  readonly saveAndSetRoomBoundaryDefaultTemplate = this.invokingWith(
    RoomBoundaryEvents.SaveAndSetNewRoomBoundaryDefaultTemplate,
    'deviceId',
    'roomBoundaryTemplate',
  );
  readonly saveEditedRoomBoundaryTemplate = this.invokingWith(
    RoomBoundaryEvents.SaveEditedRoomBoundaryTemplate,
    'roomBoundaryTemplate',
  );
  readonly setExistingRoomBoundaryAsDefaultTemplate = this.invokingWith(
    RoomBoundaryEvents.SetRoomBoundaryDefaultTemplate,
    'deviceId',
    'roomBoundaryTemplateId',
  );
  readonly getAllRoomBoundaryTemplates = this.invoking(RoomBoundaryEvents.GetAllRoomBoundaryTemplates);
  readonly deleteRoomBoundaryTemplate = this.invokingWith(
    RoomBoundaryEvents.DeleteRoomBoundaryTemplate,
    'templateId',
  );
  readonly resetRoomBoundary = this.invokingWith(RoomBoundaryEvents.ResetRoomBoundary, 'deviceId');

  readonly getPairingListAsync = this.invokingWith(EventsDescriptor.BluetoothGetPairingListAsync, 'deviceId');
  readonly clearPairedDeviceAsync = this.invokingWith(
    EventsDescriptor.BluetoothClearPairedDeviceAsync,
    'deviceId',
    'pairedDevice',
  );

  readonly passwordProtectionChange = new Subject<void>();
  /** What the device that was told to connect, or lost its network, says of it. */
  readonly onWLANConnectionStatusEvent = new ReplaySubject<enumWLANConnectionStatus>(1);

  async setDevicePassword(deviceId: string, password: string): Promise<void> {
    await this.ordering(DeviceManagementEvents.SetDevicePassword)(deviceId, password);
    this.passwordProtectionChange.next();
  }

  /** The device has not been set up yet. */
  async getDeviceFirstConnection(deviceId: string): Promise<boolean> {
    const [mode, error] = await this.ipc.ask(DeviceManagementEvents.GetDeviceWizardMode, deviceId);
    return !error && Number.parseInt(mode, 10) === enumWizardMode.FULL_WIZARD;
  }

  async getDeviceOndrixUrl(deviceId: string): Promise<string> {
    const [url, error] = await this.ipc.ask(DeviceManagementEvents.GetDeviceOndrixUrl, deviceId);
    return (!error && url) || '';
  }

  async checkIsBackgroundBlurEnabled(deviceId: string): Promise<boolean> {
    try {
      const row = await this.getDeviceSetting(deviceId, deviceSettingGuids.BACKGROUND_BLUR);
      return Boolean(row?.currValue);
    } catch {
      return false;
    }
  }

  async checkIsTiloraViewEnabled({ deviceId, isVideoSupported }: SerializedDevice): Promise<boolean> {
    if (!isVideoSupported) return false;
    return verifyTiloraViewEnabled(await this.getDeviceSetting(deviceId, deviceSettingGuids.TILORA_MODE));
  }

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

  /** A camera without a boundary answers with the template "none"; one that knows no boundaries, with nothing. */
  async isRoomBoundarySupported({ deviceId }: Pick<SerializedDevice, 'deviceId'>): Promise<boolean> {
    try {
      return Boolean(await this.getRoomBoundaryDefaultTemplate(deviceId));
    } catch {
      return false;
    }
  }

  /** How it went is told on `onWLANConnectionStatusEvent`. */
  async connectWLANInterface(
    deviceId: string,
    certificateInfo: CertificateInfo[],
    credentials: NetworkAuthCredentials & WlanCredentials,
  ): Promise<void> {
    await this.connectWlan(deviceId, certificateInfo, credentials, () =>
      this.ipc.invoke(NetworkAuthenticationEvents.ConnectWLANInterface, {
        deviceId,
        networkCertCredentials: credentials,
      }),
    );
  }

  async connectWLANToNetworkFromScan(
    deviceId: string,
    network: WlanNetwork,
    certificateInfo: CertificateInfo[],
    credentials: NetworkAuthCredentials,
  ): Promise<void> {
    const { password } = credentials;
    await this.connectWlan(deviceId, certificateInfo, credentials, () =>
      this.ipc.invoke(NetworkAuthenticationEvents.ConnectWLANToNetworkFromScan, {
        deviceId,
        network,
        password,
      }),
    );
  }

  /** When the device accepts neither the login nor the network it says why by itself. */
  private async connectWlan(
    deviceId: string,
    certificateInfo: CertificateInfo[],
    credentials: NetworkAuthCredentials,
    connect: () => Promise<boolean>,
  ): Promise<void> {
    const { AUTHENTICATION_FAILED, CONNECTED } = enumWLANConnectionStatus;
    if (!(await this.setUpCertificateAuthentication(deviceId, certificateInfo, credentials)))
      this.onWLANConnectionStatusEvent.next(AUTHENTICATION_FAILED);
    else if (await connect()) this.onWLANConnectionStatusEvent.next(CONNECTED);
  }
}

/** Whether the camera composes its picture itself: then its controls can't be used. */
export const verifyTiloraViewEnabled = (row: MorvaDeviceSetting | null | undefined): boolean =>
  row?.guid === deviceSettingGuids.TILORA_MODE && Boolean(row.currValue);
