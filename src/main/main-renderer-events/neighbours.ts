/*
 * Plain type contracts between the code that answers the pages and the services behind it: nothing
 * here exists at run time, and an object fits as soon as its members do. Where state is shared, it
 * comes as a property to read at once, as an Observable to follow, or as both. How failure is told
 * differs: most of the Bluetooth operations resolve it as text, so a caller that only catches
 * would miss it.
 */
import { type CameraArgument } from '@shared/contract';
import { type videoSettingsMethod } from '@shared/events';
import {
  type BluetoothPairedDevice,
  type ConnectedDevices,
  type DeviceFirmware,
  type enumSecureConnectionMode,
  type enumStreamRequest,
  type enumStreamType,
  type enumWLANProtocol,
  type FirmwareInfo,
  type FirmwareSchedule,
  type FirmwareUpdateOption,
  type FirmwareUpdateStateContext,
  type FirmwareVersionBundle,
  type MorvaAppSetting,
  type RoomBoundaryTemplate,
  type SoftphoneIntegration,
  type SoftphoneStatus,
} from '@shared/models';
import { type Observable } from 'rxjs';

// What the pages can ask of services with an inside of their own.

export interface Updates {
  readonly updateState: FirmwareUpdateStateContext;
  readonly updateState$: Observable<FirmwareUpdateStateContext>;
  readonly deviceUpdatesList: DeviceFirmware[];
  checkCloudForUpdate(noticeOfApplication?: boolean, noticeOfFirmware?: boolean): Promise<void>;
  sendUpdates(): void;
  setFocusedDeviceId(deviceId?: string | null): void;
  /**
   * The first three arguments are texts, so the type checker can't notice a device id and a serial
   * number that have changed places. The version has to be passed even when it is undefined,
   * because the options come after it.
   */
  updateFirmware(
    deviceId: string,
    serialNumber: string,
    version: string | undefined,
    options: FirmwareUpdateOption[],
  ): Promise<void>;
  /** Fails at once when there is no file; how the update goes is told by the update state. */
  updateFirmwareFromFile(
    deviceId: string,
    filePath: string,
    version: string | undefined,
    options: FirmwareUpdateOption[],
  ): void;
  abortUpdateFirmware(): void;
  resetUpdateState(): void;
  postponeUpdate(minutes: number, serialNumber: string): Promise<void>;
  /** Resolves the number of bytes. */
  downloadFile(url: string, filePath: string): Promise<number>;
}

export interface FirmwareScheduler {
  readonly currentSchedules: readonly FirmwareSchedule[];
  readonly scheduled$: Observable<readonly FirmwareSchedule[]>;
  /**
   * Adds a readable value to the stream, as a BehaviorSubject has, so the present list can be had
   * without a subscription.
   */
  readonly unableToUpdateDevices$: Observable<DeviceFirmware[]> & { readonly value: DeviceFirmware[] };
  cancelScheduledUpdate(serialNumber: string): void;
  denyAutomaticUpdate(serialNumber: string, firmware: FirmwareVersionBundle): void;
  handleAutoUpdateSettingChange(): void;
}

export interface FirmwareUpdater {
  isFwuToolInstalledOnSystem(): boolean;
  /**
   * May reject; readVersions turns that into 'n/a' for this one version.
   */
  getFirmwareUpdaterVersion(): Promise<string>;
}

export interface PackageConfiguration {
  readonly morvaConfiguration: { readonly id: string };
  /**
   * WindowEventsService assumes true for this until the first value comes, and false for
   * isConfigServerError, so that neither holds up the first online status.
   */
  readonly isPackageTokenValid: Observable<boolean>;
  readonly isConfigServerError: Observable<boolean>;
  getUnsecuredNetworkProtocols(): enumWLANProtocol[];
}

export interface Http {
  readonly onlineStatus: Observable<boolean>;
}

export interface Parser {
  getFirmwareFileInfo(description: string): FirmwareInfo;
}

/** Operations resolve what went wrong, or an empty text. */
export interface Bluetooth {
  updateSelectedBTPairedDevice(dongleId: string, address: string): void;
  getSecureConnectionMode(dongleId: string): Promise<enumSecureConnectionMode | undefined>;
  searchForNewBTDevices(dongleId: string): Promise<string>;
  stopSearchForNewBTDevices(dongleId: string): Promise<string>;
  connectToSearchedDevice(dongleId: string, device: BluetoothPairedDevice): Promise<string>;
  searchAndConnectToNewBTDevice(dongleId: string): Promise<string>;
  connectBTDevice(dongleId: string): Promise<string>;
  disconnectBTDevice(dongleId: string): Promise<string>;
  setAutoPairingStatus(dongleId: string, isOn: boolean): Promise<string>;
  getPairingListAsync(dongleId: string): Promise<BluetoothPairedDevice[]>;
  /**
   * This one may also resolve undefined. A plain truth test treats that like the empty text, where
   * a comparison with '' would take it for a failure.
   */
  connectToBTPairedDevice(dongleId: string, device: BluetoothPairedDevice): Promise<string | undefined>;
  disconnectFromBTPairedDevice(dongleId: string, device: BluetoothPairedDevice): Promise<string>;
  clearPairedDeviceAsync(dongleId: string, device: BluetoothPairedDevice): Promise<string>;
  unpairSelectedDevice(dongleId: string, device: BluetoothPairedDevice): Promise<string>;
}

/** One operation for each method of the camera settings, by its name. */
export type CameraOperations = {
  /**
   * Names and arguments both come from videoSettingsMethod: a member added there demands a method
   * of the same name here, and CameraArgument derives the type of its argument from that member.
   * Extract drops keys that aren't strings.
   */
  [Name in Extract<keyof typeof videoSettingsMethod, string>]: (
    deviceId: string,
    argument: CameraArgument<(typeof videoSettingsMethod)[Name]>,
  ) => Promise<unknown>;
};

export interface Cameras extends CameraOperations {
  requestStream(
    deviceId: string,
    type: enumStreamType,
    previewId: string,
    windowId: number,
  ): enumStreamRequest;
  /**
   * Here isNewWindow stands before windowId; the arguments before it have the same order as in
   * requestStream.
   */
  addStream(
    deviceId: string,
    type: enumStreamType,
    previewId: string,
    isNewWindow: boolean,
    windowId: number,
  ): void;
  endStream(deviceId: string, type: enumStreamType, previewId: string): void;
  endStreamsOfWindow(windowId: number): void;
  getActivePreview(deviceId: string, type: enumStreamType): string | undefined;
}

/**
 * Has no id, so the template that belongs to it has to be found with
 * getTemplateBasedOnRoomBoundary and not with getRoomBoundaryTemplateBasedOnId.
 */
interface RoomBoundary {
  width: number;
  depth: number;
  name: string;
}

export interface CameraRoomBoundaries {
  getRoomBoundaryDefaultTemplate(deviceId: string): Promise<RoomBoundary | undefined>;
  setRoomBoundaryDefaultTemplate(deviceId: string, template: RoomBoundaryTemplate): Promise<void>;
  resetRoomBoundary(deviceId: string): Promise<boolean>;
}

export interface RoomBoundaryStorage {
  getRoomBoundaryTemplates(): RoomBoundaryTemplate[];
  getRoomBoundaryTemplateBasedOnId(id: string): RoomBoundaryTemplate | undefined;
  getTemplateBasedOnRoomBoundary(
    boundary: RoomBoundary | RoomBoundaryTemplate,
  ): RoomBoundaryTemplate | undefined;
  isRoomBoundaryAlreadyDefined(template: RoomBoundaryTemplate): boolean;
  isUsable(template: RoomBoundaryTemplate): boolean;
  saveRoomBoundaryTemplate(template: RoomBoundaryTemplate): boolean;
  saveTemplateByDeviceRoomBoundary(boundary: RoomBoundary): RoomBoundaryTemplate;
  editRoomBoundaryTemplateName(template: RoomBoundaryTemplate): void;
  removeRoomBoundaryTemplate(id: string): RoomBoundaryTemplate[];
}

export interface RoomBoundaryFiles {
  exportTemplates(templates: RoomBoundaryTemplate[], filePath: string): Promise<boolean>;
  /** Nothing when the file holds something else. */
  validateImportFile(filePath: string): Promise<RoomBoundaryTemplate[] | undefined>;
  /**
   * Takes the stored templates as an argument, so the file side needs no access to the storage.
   * The undefined that validateImportFile may resolve has to be ruled out first, as this accepts
   * only a list.
   */
  filterNewTemplatesToImport(
    templates: RoomBoundaryTemplate[],
    stored: RoomBoundaryTemplate[],
  ): { templatesToImport: RoomBoundaryTemplate[]; multipleExistingTemplates: boolean };
  filterUniqueTemplates(templates: RoomBoundaryTemplate[]): RoomBoundaryTemplate[];
}

export interface Diagnostics {
  /**
   * DiagnosticsRequest waits for this promise to settle, well or badly, before it lets another
   * report begin. One that never settled would leave every later start with an empty text.
   */
  generateDiagnosticsReport(filePath: string): Promise<void>;
  cancelOperation(): void;
}

export interface Feedback {
  updateTopBar(): void;
  setNpsRating(deviceId: string): void;
  getStoredNpsDevicesList(): { connectedDevices?: ConnectedDevices[] };
  isFeedbackActionEnabled(): Promise<boolean>;
}

export interface Softphones {
  getReadyState(): boolean;
  setDeviceHid(deviceId: string): Promise<void>;
  getSoftphoneUpdateList(): SoftphoneStatus[];
  getSoftphoneActiveList(): SoftphoneIntegration[];
  choosePreference(setting: MorvaAppSetting): Promise<void>;
  choosePresence(setting: MorvaAppSetting): Promise<void>;
}

export interface DeviceSdk {
  /** None before the device SDK runs. */
  getSdkVersion(): string | undefined;
}
