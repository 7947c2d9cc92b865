/*
 * Requests and dongle events meet here in one record per dongle. A request that starts something
 * new first withdraws what was under way, marks the record, then asks the dongle within a time
 * limit; a connect or disconnect that the dongle accepts also leaves a follow-up for when
 * timing.BT_PAIRING_TIMEOUT has passed. A headset event cancels the matching follow-up and brings
 * the record up to date. Two kinds of token guard the gaps between awaits: one tells whether the
 * user still wants this, the other whether a reading is still the newest. Code that goes on after
 * an await therefore fetches the record again or checks its token.
 */
import type { DeviceEvents as SdkEvents, DeviceType } from '@ostrel/morva-sdk';
import {
  type BluetoothPairedDevice,
  type enumSecureConnectionMode,
  type MorvaBluetoothDevice,
  enumBTPairedListType,
  enumConnectionStatus,
  enumDeviceBtnType,
  timing,
} from '@shared/models';
import { filter, firstValueFrom, race, Subject, timer } from 'rxjs';

import { messageOf } from '../../helpers/failures';
import { inTimeOrFail, wait } from '../../helpers/time';
import { askDevice } from '../devices/ask-device';
import { type DevicesService } from '../devices/devices.service';
import { type LoggingService } from '../logging/logging.service';
import { idOf } from '../zor-devices';
import { type Attempt, type BluetoothListener, DongleStates } from './dongle-states';
import {
  entryOf,
  isOnItsWay,
  mark,
  type PairingListEntry,
  settle,
  showConnected,
  showJoined,
  showLeft,
  showList,
  showTold,
  withStatus,
} from './pairing-list';

/** A dongle needs a moment between letting one headset go and taking the next. */
const PAUSE_BEFORE_CONNECT = 500;

/** A request that has no answer by then is lost. Pages wait as long. */
const ANSWER_MS = 30_000;
/** The answer to a mere question comes at once, if at all. */
const READ_MS = 10_000;
/** A new headset may ask its wearer first. */
const NEW_HEADSET_MS = 120_000;

/**
 * The headsets around each dongle: finding, pairing, connecting. What is known of them stands in the field `bt` of
 * the dongle's record, and goes to the windows after each change.
 *
 * What the user asks for resolves with the text of what went wrong, empty when nothing did.
 */
export class BluetoothService {
  /** Emits the id of a dongle that has lost its headset. */
  readonly deviceBTDetachEvent$ = new Subject<string>();
  /**
   * Fetches the record anew at each call, so `of` gives undefined once the dongle is gone, and
   * also before initBluetoothData has stored a first record.
   */
  private readonly states: DongleStates;

  constructor(
    private readonly logging: Pick<LoggingService, 'debug' | 'info' | 'error'>,
    private readonly devices: DevicesService,
    deviceEventsSender: BluetoothListener,
  ) {
    this.states = new DongleStates(devices, deviceEventsSender);
  }

  // What dongles tell

  async onDeviceConnected(device: DeviceType): Promise<void> {
    await this.initBluetoothData(device);
    this.logging.debug('device added to BT devicelist', device.deviceID, device.deviceName);
  }

  onBTPairingListChange(change: SdkEvents['onBTParingListChange'][0] | undefined, id: string): void {
    const bt = this.states.of(id);
    if (!bt) return;
    const found = change?.pairedDevice ?? [];
    // A result replaces the earlier finds as a whole instead of adding to them.
    if (change?.listType === enumBTPairedListType.SearchResult)
      bt.searchedBTDevices = found as BluetoothPairedDevice[];
    if (change?.listType === enumBTPairedListType.SearchComplete) bt.isSearchingNewDevices = false;
    // Marks of an attempt under way survive this: an entry marked CONNECTING that is told as not
    // connected stays CONNECTING, while one told as connected becomes CONNECTED.
    if (change?.listType === enumBTPairedListType.PairedDevices) showTold(bt, found);
    this.states.push(id);
  }

  async onDeviceBtnPress(code: enumDeviceBtnType, isOn: boolean, id: string): Promise<void> {
    if (code === enumDeviceBtnType.HeadsetConnection)
      await (isOn ? this.onHeadset(id) : this.onNoHeadset(id));
    // Going out of range shows the headset as gone but emits no detach event, so a
    // connectToBTPairedDevice that waits for the old headset to leave is not released by it.
    if (code === enumDeviceBtnType.OutOfRange && isOn) this.showNoHeadset(id);
  }

  /** The event alone settles how things stand: the dongle may lose the questions that follow. */
  private async onHeadset(id: string): Promise<void> {
    // Cancels the follow-up if it belongs to a connect. Its promise then resolves with undefined,
    // which changeConnection takes as success.
    this.states.succeeded(id, 'connect');
    const bt = this.states.of(id);
    // Without a name the page would say for a moment that nobody is connected.
    if (bt && showJoined(bt)) this.states.push(id);
    if (await this.readHeadset(id)) this.states.push(id);
  }

  private async onNoHeadset(id: string): Promise<void> {
    this.states.succeeded(id, 'disconnect');
    // The record is changed before the event goes out, so whoever listens finds the dongle without
    // a headset.
    const isNewest = this.showNoHeadset(id);
    this.deviceBTDetachEvent$.next(id);
    const entries = await this.read(id, () => this.devices.bt_getPairingList(id));
    // The list is dropped if newer news came while it was read, for instance a headset that joined
    // in the meantime.
    if (entries && isNewest()) this.showNoHeadset(id, entries);
  }

  private showNoHeadset(id: string, entries?: readonly PairingListEntry[]): () => boolean {
    // Taken before the record changes, so that a readHeadset still waiting for its answer cannot
    // bring the departed headset back.
    const isNewest = this.states.outdate(id);
    const bt = this.states.of(id);
    if (bt) showLeft(bt, entries);
    this.states.push(id);
    return isNewest;
  }

  // Dongles with a pairing list

  searchForNewBTDevices(id: string): Promise<string> {
    this.logging.debug('bluetooth.service', 'searchForNewBTDevices', id);
    this.states.beginAnew(id);
    return this.changeSearch('searchForNewBTDevices', id, true, () => this.devices.bt_searchNewDevices(id));
  }

  /**
   * Does not call beginAnew, so a connect under way and its follow-up stay as they are. The finds
   * are emptied even if the dongle then refuses.
   */
  stopSearchForNewBTDevices(id: string): Promise<string> {
    this.logging.debug('bluetooth.service', 'stopSearchForNewBTDevices', id);
    return this.changeSearch('stopSearchForNewBTDevices', id, false, () => this.devices.bt_stopBTPairing(id));
  }

  async connectToSearchedDevice(id: string, device: PairingListEntry): Promise<string> {
    this.states.beginAnew(id);
    this.states.change(id, { isSearchingNewDevices: false, isSearchingAndConnecting: true });
    const connect = async () => {
      // The search has to end first. If stopping it fails, the connect is not sent, and both calls
      // share the one time limit.
      await this.devices.bt_stopBTPairing(id);
      await this.devices.bt_connectNewDevice(id, ...identify(device));
    };
    const failure = await this.attempt('connectToSearchedDevice', id, connect, NEW_HEADSET_MS);
    if (failure) {
      this.states.change(id, { isSearchingAndConnecting: false });
      return failure;
    }
    // Looked up after the wait, because results that came in meanwhile have replaced the entries.
    // Nothing is found if the headset has already joined, since showJoined empties the list.
    const found = this.states
      .of(id)
      ?.searchedBTDevices.find(({ deviceBTAddr }) => deviceBTAddr === device.deviceBTAddr);
    // This mark lets showJoined name a new headset that is not in the pairing list yet.
    if (found) found.isConnecting = true;
    this.states.change(id, { isSearchingNewDevices: false }); // also one that began while the dongle took its time
    void this.states.later(id, 'connect', async (bt) => {
      // Both are missing when the headset joined before the dongle had answered the request; then
      // there is nothing left to look after.
      if (!found && !bt.isSearchingAndConnecting) return;
      settle(bt);
      await this.readHeadset(id);
    });
    return '';
  }

  /** Lets the connected headset go first, if there is one. Should the user pick another meanwhile, that one comes. */
  async connectToBTPairedDevice(id: string, device: PairingListEntry): Promise<string> {
    this.logging.debug('bluetooth.service', 'connectToBTPairedDevice', id, device);
    const bt = this.states.of(id);
    if (!bt) return notThere(id);
    const connected = bt.pairedBTDevices?.find(({ isConnected }) => isConnected);
    // Must be read before beginAnew, which settles the entries and turns DISCONNECTING back into
    // CONNECTED as long as isConnected is true.
    const isLeaving = connected?.connectionStatus === enumConnectionStatus.DISCONNECTING;
    const isStillWanted = this.states.beginAnew(id);
    // The record's own entry is preferred, because a mark on a copy would not show in the list.
    const wanted = entryOf(bt, device.deviceBTAddr) ?? withStatus(device);
    if (connected) mark(bt, connected, enumConnectionStatus.DISCONNECTING);
    mark(bt, wanted, enumConnectionStatus.CONNECTING);
    this.states.push(id);
    if (!connected) return this.connectToBluetoothDevice(id, wanted);

    // Before the dongle is asked to let the other headset go, which it may do at once.
    const isFree = this.untilHeadsetLeft(id);
    // With A connected, picking B asks the dongle to let A go. Picking C before A has left finds A
    // already DISCONNECTING, so this call just waits; the call for B then sees that it is no
    // longer wanted and ends with an empty text, and C is connected.
    const failure = isLeaving ? '' : await this.letGo(id, connected);
    if (failure) {
      wanted.connectionStatus = enumConnectionStatus.DISCONNECTED;
      this.states.push(id);
      return failure;
    }
    // Ends after timing.BT_PAIRING_TIMEOUT at the latest, so the connect is tried even if no
    // detach event came.
    await isFree;
    await wait(PAUSE_BEFORE_CONNECT);
    if (!this.states.of(id)) return notThere(id);
    return isStillWanted() ? this.connectToBluetoothDevice(id, wanted) : '';
  }

  disconnectFromBTPairedDevice(id: string, device: PairingListEntry): Promise<string> {
    this.logging.debug('bluetooth.service', 'disconnectFromBTPairedDevice', id, device);
    this.states.beginAnew(id);
    return this.letGo(id, device);
  }

  /**
   * Leaves beginAnew to its callers. Called here, it would replace the wish of
   * connectToBTPairedDevice, which would then take its own request for outdated and not connect
   * the wanted headset.
   */
  private async letGo(id: string, device: PairingListEntry): Promise<string> {
    const bt = this.states.of(id);
    if (!bt) return notThere(id);
    const entry = entryOf(bt, device.deviceBTAddr) ?? withStatus(device);
    mark(bt, entry, enumConnectionStatus.DISCONNECTING);
    this.states.push(id);
    return this.changeConnection('disconnect', 'disconnectFromBTPairedDevice', id, entry, () =>
      this.devices.bt_disconnectPairedDevice(id, ...identify(device)),
    );
  }

  async unpairSelectedDevice(id: string, device: PairingListEntry): Promise<string> {
    return this.attempt('unpairSelectedDevice', id, async () => {
      await this.devices.bt_unpairSelectedDevice(id, ...identify(device));
      const dongle = this.devices.getDeviceType(id);
      // Builds the record from scratch, so the selection falls to the connected entry or else to
      // the first one.
      if (dongle) await this.initBluetoothData(dongle);
    });
  }

  /** The state stays as it is; the page that edits the list reads it again. */
  async clearPairedDeviceAsync(id: string, device: BluetoothPairedDevice): Promise<string> {
    return this.devices.getDevice(id) ? this.devices.bt_clearPairedDeviceAsync(id, device) : notThere(id);
  }

  async clearPairedList(id: string): Promise<string> {
    return this.attempt('clearPairedList', id, () => this.devices.bt_clearPairingList(id));
  }

  /**
   * Reads straight from the dongle without touching the record; a rejection reaches the caller.
   */
  async getPairingListAsync(id: string): Promise<BluetoothPairedDevice[]> {
    return (await this.devices.bt_getPairingList(id)).map(withStatus);
  }

  updateSelectedBTPairedDevice(id: string, address: string): void {
    const bt = this.states.of(id);
    if (!bt) return;
    // An unknown address clears the selection. Otherwise the selection is the very object in the
    // list, so a change to one shows in the other.
    bt.selectedBTDevice = entryOf(bt, address) ?? null;
    this.states.push(id);
    this.logging.debug('bluetooth.service', 'updateSelectedBTPairedDevice', id, address);
  }

  // Dongles without one

  async searchAndConnectToNewBTDevice(id: string): Promise<string> {
    this.logging.debug('bluetooth.service', 'searchAndConnectToNewBTDevice', id);
    const isStillWanted = this.states.beginAnew(id);
    // Set first: a headset that is near connects before the dongle has answered.
    this.states.change(id, { isSearchingAndConnecting: true });
    const failure = await this.attempt('searchAndConnectToNewBTDevice', id, () =>
      this.devices.bt_setBTPairing(id),
    );
    // After a newer request the flags belong to that one, so they are left alone.
    if (!isStillWanted()) return failure;
    if (failure) this.states.change(id, { isSearchingAndConnecting: false });
    else {
      this.states.push(id);
      this.states.clearLater(id, 'connect', 'isSearchingAndConnecting');
    }
    return failure;
  }

  connectBTDevice(id: string): Promise<string> {
    this.logging.debug('bluetooth.service', 'connectBTDevice', id);
    return this.startShowing('connect', 'isConnectingToLastPariedDev', 'connectBTDevice', id, () =>
      this.devices.bt_connectBTDevice(id),
    );
  }

  disconnectBTDevice(id: string): Promise<string> {
    this.logging.debug('bluetooth.service', 'disconnectBTDevice', id);
    return this.startShowing('disconnect', 'isDisconnectingToLastPariedDev', 'disconnectBTDevice', id, () =>
      this.devices.bt_disconnectBTDevice(id),
    );
  }

  // Every dongle

  async setAutoPairingStatus(id: string, status: boolean): Promise<string> {
    this.logging.debug('bluetooth.service', 'setAutoPairingStatus', id, status);
    const failure = await this.attempt('setAutoPairingStatus', id, () =>
      this.devices.bt_setAutoPairing(id, status),
    );
    if (failure) return failure;
    // Changed after the dongle has agreed, so a failure leaves the last known setting in place.
    this.states.change(id, { isAutoParingEnable: status });
    this.logging.info('Set successful with  args', id, status);
    return '';
  }

  async getSecureConnectionMode(id: string): Promise<enumSecureConnectionMode | undefined> {
    try {
      // The await matters: without it a rejection would pass by the catch and reach the caller.
      return await this.devices.bt_getSecureConnectionModeAsync(id);
    } catch (error) {
      this.logFailure('getSecureConnectionMode', id, error);
      return undefined;
    }
  }

  // Asking the dongle

  async initBluetoothData(device: Pick<DeviceType, 'deviceID' | 'isDongleDevice'>): Promise<void> {
    if (!device.isDongleDevice) return;
    const id = idOf(device);
    // A question that fails twice gives undefined instead of rejecting, so one lost answer falls
    // back to false here and does not spoil the others.
    const [isPairingListSupported = false, isAutoParingEnable = false, imageThumbnail] = await Promise.all([
      this.read(id, () => this.devices.bt_isPairingListSupported(id)),
      this.read(id, () => this.devices.bt_getAutoPairing(id)),
      askDevice(undefined, () => this.devices.getImageThumbnailPath(id)),
    ]);
    const bt: MorvaBluetoothDevice = {
      isPairingListSupported,
      isAutoParingEnable,
      isConnecting: false,
      isSearchingNewDevices: false,
      isSearchingAndConnecting: false,
      isConnectingToLastPariedDev: false,
      isDisconnectingToLastPariedDev: false,
      connectedBTDeviceName: '',
      searchedBTDevices: [],
      selectedBTDevice: null,
      imageThumbnail,
      pairedBTDevices: this.states.of(id)?.pairedBTDevices ?? [], // until it has been read
    };
    const list = await this.read(id, () => this.devices.bt_getPairingList(id));
    // The dongle's order is reversed: A, B, C becomes C, B, A, and with none connected C is
    // selected. If the list could not be read, the former entries stay.
    if (list) showList(bt, list);
    else this.logging.error('Failed to fetch paired devices on attach', id);
    this.states.replace(id, bt);
  }

  private async updatePairedBluetoothOfDevice(id: string, bt: MorvaBluetoothDevice): Promise<void> {
    // The record is touched once the list has arrived; a rejection leaves it unchanged for
    // readAgain to settle.
    showList(bt, await this.devices.bt_getPairingList(id));
    this.states.replace(id, bt);
  }

  /** Leaves it to the caller to tell the windows. Answers whether that is still of use. */
  private async readHeadset(id: string): Promise<boolean> {
    const isNewest = this.states.outdate(id);
    const entries = await this.read(id, () => this.devices.bt_getPairingList(id));
    const isListed = entries?.some(({ isConnected }) => isConnected);
    // The name is asked for when the list shows nobody connected or could not be read, as with a
    // new headset that is not listed yet.
    const name = isListed
      ? undefined
      : await this.read(id, () => this.devices.bt_getConnectedBTDeviceName(id));
    const bt = this.states.of(id);
    if (!bt || !isNewest()) return false;
    if (name) bt.connectedBTDeviceName = name;
    if (entries) showConnected(bt, entries);
    return true;
  }

  /** Asks a second time: one lost answer must not leave the dongle's record wrong for good. */
  private async read<Answer>(id: string, ask: () => Promise<Answer>): Promise<Answer | undefined> {
    // With no answer at all this gives up after 2 × 10 s = 20 s, and sooner if the dongle has been
    // removed.
    for (let attempt = 1; attempt <= 2 && this.devices.getDevice(id); attempt++) {
      try {
        return await answered(ask(), READ_MS);
      } catch (error) {
        this.logFailure('read', id, error);
      }
    }
    return undefined;
  }

  // Steps that several requests share

  private async changeSearch(
    operation: string,
    id: string,
    isSearching: boolean,
    ask: () => Promise<unknown>,
  ): Promise<string> {
    // Emptied before asking, so that results arriving ahead of the dongle's answer are kept.
    this.states.change(id, { searchedBTDevices: [] });
    const failure = await this.attempt(operation, id, ask);
    this.states.change(id, failure ? {} : { isSearchingNewDevices: isSearching });
    return failure;
  }

  private async startShowing(
    attempt: Attempt,
    flag: 'isConnectingToLastPariedDev' | 'isDisconnectingToLastPariedDev',
    operation: string,
    id: string,
    ask: () => Promise<unknown>,
  ): Promise<string> {
    const isStillWanted = this.states.beginAnew(id);
    const failure = await this.attempt(operation, id, ask);
    if (!isStillWanted()) return failure;
    this.states.change(id, { [flag]: !failure });
    if (!failure) this.states.clearLater(id, attempt, flag);
    return failure;
  }

  private connectToBluetoothDevice(id: string, wanted: BluetoothPairedDevice): Promise<string> {
    // Set anew because letGo puts DISCONNECTING on this entry when the wanted device is the one
    // that was connected.
    wanted.connectionStatus = enumConnectionStatus.CONNECTING;
    this.states.push(id);
    return this.changeConnection('connect', 'connectToBTPairedDevice', id, wanted, () =>
      this.devices.bt_connectPairedDevice(id, ...identify(wanted)),
    );
  }

  /**
   * Connects or disconnects a paired device, and makes sure that its state is the true one in the end. A dongle only says
   * that it tries to connect, and a headset that is switched off never comes: only the end tells.
   */
  private async changeConnection(
    attempt: Attempt,
    operation: string,
    id: string,
    entry: BluetoothPairedDevice,
    ask: () => Promise<unknown>,
  ): Promise<string> {
    const failure = await this.attempt(operation, id, ask);
    const bt = this.states.of(id);
    if (failure && bt) await this.readAgain(id, bt);
    if (failure) return failure;
    const isConnected = this.states.later(id, attempt, (current) =>
      this.validateCorrectConnectionStatePairedDevice(id, current, entry),
    );
    // A disconnect does not wait for its follow-up. A connect does: undefined means that the event
    // came, another attempt took over or the dongle is gone, and counts as no failure; false means
    // that time ran out and the headset is not connected.
    if (attempt === 'disconnect' || (await isConnected) !== false) return '';
    const silence = new Error('The headset did not answer');
    this.logFailure(operation, id, silence);
    return silence.message;
  }

  private async validateCorrectConnectionStatePairedDevice(
    id: string,
    bt: MorvaBluetoothDevice,
    marked: BluetoothPairedDevice,
  ): Promise<boolean> {
    const entry = entryOf(bt, marked.deviceBTAddr);
    // An entry still marked CONNECTING, or one that differs from the marked object, proves
    // nothing, so the dongle is asked again.
    const isSettled = entry && !isOnItsWay(entry) && entry.connectionStatus === marked.connectionStatus;
    if (!isSettled) await this.readAgain(id, bt);
    // Looked up once more, because readAgain fills the same record with new entry objects.
    return !!entryOf(bt, marked.deviceBTAddr)?.isConnected;
  }

  private async readAgain(id: string, bt: MorvaBluetoothDevice): Promise<void> {
    try {
      await answered(this.updatePairedBluetoothOfDevice(id, bt));
    } catch (error) {
      this.logFailure('updatePairedBluetoothOfDevice', id, error);
      // Without an answer the marks fall back to the last known isConnected: CONNECTING with
      // isConnected false becomes DISCONNECTED.
      settle(bt);
      this.states.push(id);
    }
  }

  private untilHeadsetLeft(id: string): Promise<unknown> {
    // The subject does not replay, so this has to be subscribed before the dongle is asked, or a
    // quick detach would be missed.
    const left = this.deviceBTDetachEvent$.pipe(filter((dongleId) => dongleId === id));
    return firstValueFrom(race(left, timer(timing.BT_PAIRING_TIMEOUT)));
  }

  private async attempt(
    operation: string,
    id: string,
    ask: () => Promise<unknown>,
    patience = ANSWER_MS,
  ): Promise<string> {
    if (!this.devices.getDevice(id)) return notThere(id);
    try {
      // Running out of time ends the waiting, not the request: the dongle may still carry it out.
      await answered(ask(), patience);
      return '';
    } catch (error) {
      this.logFailure(operation, id, error);
      // An empty text would mean success, so an error without a message is turned into a string,
      // such as "Error".
      return messageOf(error) || String(error);
    }
  }

  private logFailure(operation: string, id: string, error: unknown): void {
    const dongle = `${id}[${this.devices.getDevice(id)?.deviceName ?? ''}]`;
    this.logging.error('bluetooth.service', operation, dongle, 'Error occurred', messageOf(error));
  }
}

const answered = <Answer>(answer: Promise<Answer>, patience = ANSWER_MS): Promise<Answer> =>
  inTimeOrFail(patience, answer, 'The dongle did not answer');

/**
 * The order is that of the arguments after the id in the bt_ calls these are spread into; as a
 * tuple, their number and types are checked.
 */
const identify = ({ deviceName, deviceBTAddr, isConnected, isBLE }: PairingListEntry) =>
  [deviceName, deviceBTAddr, isConnected, isBLE] as const;

const notThere = (id: string): string => `Device not found with id: ${id}`;
