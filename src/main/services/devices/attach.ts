import type { DeviceType } from '@ostrel/morva-sdk';

import { askDevice } from './ask-device';
import { carriesFirmware, DeviceAdapter } from './device-adapter';
import { UvcDevice } from './uvc-device';
import { ZorDevice } from './zor-device';
import { type AttachedCamera } from '../cameras/video-plugin.service';
import { type DeviceList, displayNameOfPartner } from './device-list';
import { type DevicesService } from './devices.service';
import { Introduction, unknownVersion } from './introduction';
import { type Neighbours } from './neighbours';
import { DevicePictures } from './pictures';
import { type DeviceRestarts } from './restarts';
import { parentIdOf } from '../zor-devices';

/** Brings a device that has been plugged in to the list, to the windows and to the other services. */
export class DeviceAttach {
  /** Windows hear of changes to a device after they have heard of the device. */
  private readonly shown = new WeakSet<DeviceAdapter>();
  /** The other services know them. */
  private readonly told = new WeakSet<DeviceAdapter>();
  /** They have been asked about themselves. */
  private readonly ready = new WeakSet<DeviceAdapter>();
  private readonly introduction: Introduction;
  private readonly pictures: DevicePictures;

  constructor(
    private readonly registry: DevicesService,
    private readonly devices: DeviceList,
    private readonly around: Neighbours,
    private readonly restarts: DeviceRestarts,
  ) {
    this.introduction = new Introduction(registry, around);
    this.pictures = new DevicePictures(registry, around.log, (device) => this.update(device, false));
  }

  async attachZorDevice(source: DeviceType): Promise<void> {
    if (source.isNonZorDevice) return this.attachForeignDevice(source);

    const { introduction } = this;
    const device = ownDevice(new ZorDevice(source), source);
    this.devices.add(device);
    await introduction.askForVideo(device, source);
    if (device.isVidora50Device()) await introduction.askForRemoteManagement(device, source);

    if (!this.devices.holds(device)) return; // unplugged meanwhile
    this.listUnlessListed(device);
    await introduction.askForLowEnergySupport(device, source);
    await introduction.askForFirmware(device, () => this.around.zorDevices.readFirmwareVersion(source));
    if (!device.isInFirmwareUpdateMode) await this.getToKnow(device, source);
    await introduction.askForNetwork(device, source);
    await introduction.askForBatteryUnits(device, source);

    await this.announce(device, () => this.showBattery(device));
  }

  async attachVideoDevice(camera: AttachedCamera): Promise<void> {
    const { uvcDevices } = this.around;
    uvcDevices.attachDevice(camera);
    const device = ownDevice(new UvcDevice(camera));
    const pictures = {
      getImagePathAsync: async () => camera.imagePath,
      getImageThumbnailPathAsync: async () => camera.imageThumbnailPath,
    };
    this.restarts.arrives(device, device.deviceId);
    this.devices.add(device);
    this.listUnlessListed(device);
    await this.pictures.load(device, pictures);
    await this.pictures.loadThumbnail(device, pictures);
    await this.introduction.askForFirmware(device, () => uvcDevices.fw_getFirmwareVersion(device.deviceId));
    await this.announce(device);
  }

  /** A device of the maker that the device SDK sees but has no commands for. */
  private async attachForeignDevice(source: DeviceType): Promise<void> {
    const device = ownDevice(new ZorDevice(source), source);
    device.firmwareVersion = unknownVersion();
    device.isVideoSupported = false;
    this.devices.add(device);
    this.listUnlessListed(device);
    if (!device.isInFirmwareUpdateMode) await this.pictures.load(device, source, '');
    await this.announce(device);
  }

  private async getToKnow(device: DeviceAdapter, source: DeviceType): Promise<void> {
    await this.introduction.askForName(device, source);
    await this.introduction.askForReset(device, source);
    await this.pictures.load(device, source, device.firmwareVersion?.self);
    await this.pictures.loadThumbnail(device, source);
    await this.introduction.askForDect(device, source);
    this.introduceToPartner(device);
    for (const headset of this.devices.allConnections)
      if (parentOf(headset) === device.deviceId) void this.makeUpFor(headset);
    await this.introduction.askForSoundAndSpeed(device, source);
  }

  /** Devices may have come before the program knew where the pictures are. */
  loadMissingPictures(): void {
    for (const device of this.devices.allConnections)
      if (!device.isImageOptimized && !device.isInFirmwareUpdateMode)
        void this.pictures.loadLarge(device, device.firmwareVersion?.self);
  }

  private introduceToPartner(device: DeviceAdapter): void {
    const partner = this.devices.partnerOf(device);
    if (!partner || !this.devices.holds(device)) return;
    device.pairedWithName = displayNameOfPartner(partner);
    partner.pairedWithName = displayNameOfPartner(device);
    this.update(partner, true);
  }

  /** A headset that came before its dongle. */
  private async makeUpFor(wireless: DeviceAdapter): Promise<void> {
    const headset = this.devices.get(wireless.deviceId);
    if (!headset || !wireless.connection) return;
    headset.parentDeviceId = parentOf(wireless);
    this.introduceToPartner(headset);
    this.update(headset, true);
    await this.introduction.askForLowEnergySupport(wireless, wireless.connection);
    headset.isConnectedWithBLEWithoutSupport = wireless.isConnectedWithBLEWithoutSupport;
    if (headset.isConnectedWithBLEWithoutSupport) this.update(headset, false);
  }

  /** Windows first, then the other services; neither hears of a device that has gone meanwhile. */
  private async announce(device: DeviceAdapter, afterwards = async () => {}): Promise<void> {
    if (!this.devices.holds(device)) return;
    this.ready.add(device);
    this.devices.connected.next(device);
    const listed = this.devices.get(device.deviceId) ?? device;
    if (this.bestOf(this.devices.connectionsOf(device)) !== device) return this.followPartner(listed);
    if (this.shown.has(listed)) return this.exchange(listed, device);
    this.list(device);
    this.followPartner(device);
    this.shown.add(device);
    this.restarts.returns(device);
    this.around.windows.deviceAttached(device);
    await afterwards();
    // Whoever exchanges a headset's connection meanwhile tells the others of it.
    if (this.devices.get(device.deviceId) === device && !this.told.has(device))
      await this.registry.attachDevice(device);
  }

  /** From now on this connection speaks for the device. */
  private list(device: DeviceAdapter): void {
    const { connection, isZorDevice } = device;
    this.devices.list(device);
    if (connection && isZorDevice) this.around.zorDevices.attachDevice(connection);
  }

  private listUnlessListed(device: DeviceAdapter): void {
    if (!this.devices.get(device.deviceId)) this.list(device);
  }

  /** Lets another connection of a headset take the place of one that has gone. Answers whether there is one. */
  standInFor(gone: DeviceAdapter): boolean {
    const standIn = this.bestOf(this.devices.connectionsOf(gone).filter((one) => one !== gone));
    if (!standIn) return false;
    standIn.isSettingProtectionEnabled = gone.isSettingProtectionEnabled; // its user may have changed that meanwhile
    void this.exchange(gone, standIn);
    return true;
  }

  private async exchange(former: DeviceAdapter, device: DeviceAdapter): Promise<void> {
    this.list(device);
    this.restarts.exchanged(device);
    this.told.add(device);
    device.customName = former.customName || device.customName;
    device.batteryStatus = former.batteryStatus; // until it has told its own
    this.followPartner(device);
    this.introduceToPartner(device);
    this.shown.delete(former);
    this.shown.add(device);
    this.around.windows.deviceUpdated(device, false);
    await Promise.all([this.registry.exchangeDevice(former, device), this.showBattery(device)]);
  }

  /** A headset that hangs on a cable, too, is still behind its dongle. */
  followPartner(headset: DeviceAdapter): void {
    const wireless = this.devices.connectionsOf(headset).find(parentOf);
    const parentDeviceId = wireless && parentOf(wireless);
    const lacksSupport = !!wireless?.isConnectedWithBLEWithoutSupport;
    if (
      headset.parentDeviceId === parentDeviceId &&
      headset.isConnectedWithBLEWithoutSupport === lacksSupport
    )
      return;
    this.partFromPartner(headset);
    headset.parentDeviceId = parentDeviceId;
    headset.isConnectedWithBLEWithoutSupport = lacksSupport;
    this.introduceToPartner(headset);
    this.update(headset, true);
  }

  partFromPartner(device: DeviceAdapter): void {
    const partner = this.devices.partnerOf(device);
    if (!partner) return;
    device.pairedWithName = partner.pairedWithName = '';
    this.update(partner, false);
  }

  /** One that carries firmware on every system comes before one that doesn't, a cable first; else the newest counts. */
  private bestOf(connections: DeviceAdapter[]): DeviceAdapter | undefined {
    const ready = connections.filter((one) => this.ready.has(one));
    const able = ready.filter((one) => carriesFirmware(one, { isWindows10OrEarlier: true }));
    return able.findLast(({ connectionType }) => connectionType === 'USB') ?? able.at(-1) ?? ready.at(-1);
  }

  private async showBattery(device: DeviceAdapter): Promise<void> {
    // Having none is no failure, though it looks like one.
    const status = await askDevice(null, () => this.registry.getBatteryStatus(device.deviceId));
    if (!status || !this.devices.holds(device)) return;
    device.batteryStatus = status;
    this.around.windows.deviceBatteryUpdated(device.deviceId, status);
  }

  private update(device: DeviceAdapter, namesChanged: boolean): void {
    if (!this.shown.has(device) || !this.devices.holds(device)) return;
    this.around.windows.deviceUpdated(device, namesChanged);
  }
}

const parentOf = ({ connection }: DeviceAdapter): string | undefined => connection && parentIdOf(connection);

/** Only devices of the maker get this far. */
function ownDevice(reported: ZorDevice | UvcDevice, connection?: DeviceType): DeviceAdapter {
  const device = new DeviceAdapter(reported, connection);
  device.isMorvaDevice = true;
  return device;
}
