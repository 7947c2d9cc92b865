/*
 * Collects usage records in a queue per kind and posts them in batches to the collector named in
 * the package configuration. A record goes through `taker` into its queue, and `flush` hands the
 * waiting batch to `post`, either at once or in the regular round. `post` leaves the request to
 * `send`, and an error status to `refused`. True from these means that the batch is done with;
 * false or an exception leaves its records waiting. The queues share `postingAllowed` and
 * `pauseMs`, so trouble with one kind holds up the others.
 */
import {
  appSettingKeys,
  AuthorizedAnalyticsApi as Api,
  enumAnalyticsLoggingLevel,
  timing,
} from '@shared/models';
import { type Clock, every, systemClock, wait } from '../../helpers/time';
import {
  type MorvaBatteryEvent,
  type MorvaDeviceEvent,
  type MorvaDeviceInfoEvent,
  type MorvaNetworkInterfaceEvent,
  type MorvaSoftphoneEvent,
  type MorvaStreamingEvent,
} from './analytics-events';
import { type MorvaSystemInfo } from './system-info';
import { type AppSettingsService } from '../settings/app-settings.service';
import { type ClientToken, type HttpService, NetworkError } from '../cloud/http.service';
import { type AnalyticsEventsLogger, type LoggerFactory } from '../logging/logger-factory';
import { type LoggingService } from '../logging/logging.service';
import { type PackageConfigurationService } from '../cloud/package-configuration.service';
import { EventQueue } from './event-queue';

const SOURCE = 'AnalyticsService';

/** After a wake from sleep the network needs a moment. */
const NETWORK_SETTLES_MS = 60_000;

/** A collector that can't be reached, or wants another token, is asked at least this often. */
const LONGEST_PAUSE_MS = 3_600_000;

const SHORTEST_HEARTBEAT_MS = 60_000;

type PackageConfiguration = Pick<
  PackageConfigurationService,
  | 'applicationAnalyticsEventReady'
  | 'morvaConfiguration'
  | 'clientToken'
  | 'packageToken'
  | 'requestNewClientToken'
  | 'buildSystemStartEvent'
>;

/** In the order in which they are posted. */
const createQueues = () => ({
  application: new EventQueue<MorvaSystemInfo>({ path: Api.APPLICATION_EVENT }),
  deviceDetection: new EventQueue<MorvaDeviceInfoEvent>({ path: Api.DEVICE_DETECTION_EVENT }),
  deviceBattery: new EventQueue<MorvaBatteryEvent>({ path: Api.BATTERY_EVENT, needsFullLevel: true }),
  device: new EventQueue<MorvaDeviceEvent>({
    path: Api.DEVICE_EVENT,
    needsFullLevel: true,
    // Reports with the same key count as one while the first is still waiting. The other two
    // payloads and the time aren't part of the key, so a later report that differs only in them is
    // passed over.
    keyOf: ({ esn, eventType, eventPayload0 }) => [esn, eventType, eventPayload0].join('-'),
  }),
  deviceStreaming: new EventQueue<MorvaStreamingEvent>({ path: Api.STREAMING_EVENT, needsFullLevel: true }),
  softphone: new EventQueue<MorvaSoftphoneEvent>({ path: Api.SOFTPHONE_EVENT }),
  deviceNetworkInterfaces: new EventQueue<MorvaNetworkInterfaceEvent>({ path: Api.NETWORK_INTERFACE_EVENT }),
});

/**
 * Tells the maker how devices are used, as far as the user's administrator allows it. Records wait in memory and go
 * out every few minutes; what still waits when the program ends is lost.
 */
export class AnalyticsService {
  /**
   * Has to stand above the functions made by `taker`: fields are initialised from top to bottom,
   * and those calls read the queues straight away.
   */
  private readonly queues = createQueues();
  private readonly analyticsLog: AnalyticsEventsLogger;
  /** The collector may ask for a pause. */
  private postingAllowed = true;
  /** What comes after the next failure: none after the first, then longer ones each time. */
  private pauseMs = 0;

  readonly postApplicationEventsAsync = this.taker(this.queues.application);
  readonly postDeviceDetectionEventsAsync = this.taker(this.queues.deviceDetection);
  readonly postDeviceBatteryEventsAsync = this.taker(this.queues.deviceBattery);
  readonly postDeviceEventsAsync = this.taker(this.queues.device);
  readonly postDeviceStreamingEventsAsync = this.taker(this.queues.deviceStreaming);
  readonly postSoftphoneEventsAsync = this.taker(this.queues.softphone);
  readonly postDeviceNetworkInterfacesAsync = this.taker(this.queues.deviceNetworkInterfaces);

  constructor(
    private readonly appSettings: Pick<AppSettingsService, 'getSetting'>,
    private readonly packageConfiguration: PackageConfiguration,
    private readonly http: Pick<HttpService, 'postAnalytics'>,
    private readonly logging: Pick<LoggingService, 'info' | 'warn' | 'error' | 'analyticsError'>,
    loggers: Pick<LoggerFactory, 'createAnalyticsEventsLogger'>,
    private readonly clock: Clock = systemClock,
  ) {
    this.analyticsLog = loggers.createAnalyticsEventsLogger();
    // Application records come from the package configuration, both at the start and at each
    // heartbeat, and are posted at once rather than in the next round.
    packageConfiguration.applicationAnalyticsEventReady.subscribe((record) =>
      this.reportFailure(this.postApplicationEventsAsync([record], true)),
    );
    every(clock, timing.EVENT_POST_INTERVAL, () => this.reportFailure(this.flushAll()));
    // The period is looked up once, here, so a changed setting takes effect when the service is
    // next built.
    every(clock, heartbeatPeriod(appSettings), () => void this.analyticsHeartbeat());
  }

  /** Done when the records wait, or, with `postNow`, when they have been posted. */
  private taker<Event extends object>(queue: EventQueue<Event>) {
    return async (events: readonly Event[], postNow = false): Promise<void> => {
      // A record that isn't allowed is dropped without a word to the caller, and `postNow` then
      // flushes nothing either. The check isn't repeated at posting time: what has been taken
      // still goes out after the level is lowered.
      if (!this.isEventPostAllowed(queue)) return;
      queue.push(events);
      // Flushes the whole queue, not just these events, so an empty list with `postNow` sends what
      // was waiting already.
      if (postNow) await this.flush(queue);
    };
  }

  private isEventPostAllowed({ rules }: EventQueue): boolean {
    if (!rules.needsFullLevel) return true;
    const { value } = this.appSettings.getSetting(appSettingKeys.KEY_ANALYTICS_LOGGING_LEVEL);
    return value === enumAnalyticsLoggingLevel.FULL;
  }

  /** A failure ends the round: whatever kept one batch from being posted keeps the others too. */
  private async flushAll(): Promise<void> {
    const queues: EventQueue[] = Object.values(this.queues);
    // Trimmed up front because the first failure below ends the loop. Queues after the failing one
    // would otherwise never be trimmed and would keep growing while the collector is out of reach.
    queues.forEach((queue) => this.trim(queue));
    // One after the other, so that a rejected flush keeps the remaining queues from trying.
    for (const queue of queues) await this.flush(queue);
  }

  private flush(queue: EventQueue): Promise<void> {
    this.trim(queue);
    return queue.flush((batch) => this.post(batch, queue.rules.path));
  }

  private trim(queue: EventQueue): void {
    const purged = queue.trim();
    if (purged) this.logging.warn(SOURCE, 'purgeQueue', `purged ${purged} oldest events from the queue`);
  }

  /** Tells whether the collector has dealt with the records, be it that it took them or that it never will. */
  private async post(batch: readonly object[], path: Api): Promise<boolean> {
    const { analyticsEndpoint } = this.packageConfiguration.morvaConfiguration;
    // Neither a pause nor a missing endpoint is a failure: the records stay in the queue, nothing
    // is thrown and the pause doesn't grow.
    if (!this.postingAllowed || !analyticsEndpoint) return false;
    try {
      const isDealtWith = await this.send(batch, `${analyticsEndpoint}/${Api.basePart}/${path}`);
      // Reached after a refusal that `refused` has settled, too. The collector did answer, so the
      // series of failures is over.
      this.pauseMs = 0;
      return isDealtWith;
    } catch (error) {
      // Uses the length set by the failure before this one, which is why a single failure causes
      // no pause.
      if (this.pauseMs) this.pause(this.pauseMs);
      // Zero doubled is still zero, so `||` supplies the first length. With a backoff timer of T,
      // failures in a row are followed by no pause, then T, 2T, 4T and so on, up to an hour.
      this.pauseMs = Math.min(2 * this.pauseMs || timing.EVENT_POST_BACKOFF_TIMER, LONGEST_PAUSE_MS);
      throw error;
    }
  }

  private async send(batch: readonly object[], url: string): Promise<boolean> {
    // Stands outside the `try`: without a token nothing was sent, so the failure goes straight to
    // `post`, which lengthens the pause and leaves the records waiting.
    const clientToken = await this.getClientToken();
    try {
      await this.http.postAnalytics(url, this.packageConfiguration.packageToken, clientToken, batch);
    } catch (error) {
      // This kind of error carries a status from the collector, so `refused` decides what becomes
      // of the batch. Other errors mean that no usable answer came, and the batch is kept.
      if (error instanceof NetworkError) return this.refused(error, batch);
      // The records wait for the next attempt, so they aren't in the log yet.
      const { name, message } = error as Error;
      const text = `could not post ${count(batch)} yet`;
      this.logging.analyticsError(SOURCE, 'post', `returned with ${name}`, text, message);
      throw error;
    }
    this.logging.info(SOURCE, 'post', 'Success', `posted ${count(batch)}`);
    this.analyticsLog.logSuccessfulEvents(batch);
    return true;
  }

  private async getClientToken(): Promise<ClientToken> {
    if (!this.packageConfiguration.clientToken.clientTokenValue)
      await this.packageConfiguration.requestNewClientToken();
    // Read again after the wait, since the request puts the new token into the configuration and
    // may also have ended without one.
    const { clientToken } = this.packageConfiguration;
    if (!clientToken.clientTokenValue) throw new Error('Could not fetch a valid client token');
    return clientToken;
  }

  /**
   * Returning true gives the batch up, throwing keeps it. Of the cases here only 403 keeps it,
   * because the same records can succeed with another token.
   */
  private refused({ statusCode, statusText }: NetworkError, batch: readonly object[]): boolean {
    const returned = [SOURCE, 'post', `returned with ${statusCode}`];
    switch (statusCode) {
      case 401:
        this.logging.analyticsError(...returned, 'the request could not be performed', statusText);
        return true;
      case 403:
        this.logging.warn(
          ...returned,
          'the ClientToken was not allowed to post data',
          statusText,
          'the client will attempt to request a new ClientToken',
        );
        // Not waited for: this post has failed in any case, and a later attempt picks up the new
        // token. A failure of the request itself is only logged.
        this.reportFailure(this.packageConfiguration.requestNewClientToken());
        throw new Error('Post rejected token');
      case 429:
        this.logging.warn(
          ...returned,
          'the server is busy',
          statusText,
          'the client should wait with posting for now',
        );
        // A busy collector gets its pause at once, not just after a second failure. Later records
        // wait in their queues until the pause is over.
        this.pause(timing.EVENT_POST_BACKOFF_TIMER);
        return true;
      default:
        this.logLost(batch, statusCode, statusText);
        return true;
    }
  }

  /**
   * Puts only the first record into the general log, as a sample; the whole batch goes to the log
   * of events.
   */
  private logLost(batch: readonly object[], kind: number, reason: string): void {
    this.logging.analyticsError(
      SOURCE,
      'post',
      `returned with ${kind}`,
      `could not post ${count(batch)}`,
      batch[0],
      reason,
    );
    this.analyticsLog.logFailedEvents(batch);
  }

  private pause(milliseconds: number): void {
    this.postingAllowed = false;
    // Ending the pause doesn't post anything by itself. The waiting records go out with the next
    // round or the next immediate post.
    this.clock.after(milliseconds, () => (this.postingAllowed = true));
  }

  private async analyticsHeartbeat(): Promise<void> {
    await wait(NETWORK_SETTLES_MS, this.clock);
    try {
      this.logging.info('app-configuration.service', 'analytics-heartbeat');
      // Posts nothing directly: the record comes back through `applicationAnalyticsEventReady`, to
      // which the constructor has subscribed.
      this.packageConfiguration.buildSystemStartEvent();
    } catch (error) {
      this.logging.warn('app-configuration.service', 'analytics-heartbeat', error);
    }
  }

  /** For work that nobody waits for. */
  private reportFailure(work: Promise<void>): void {
    // Without this catch a failed post would be an unhandled rejection. The records need no care
    // here, as they are still in their queue.
    work.catch((error) => this.logging.error(SOURCE, 'flush', error));
  }
}

/**
 * Gives "1 event" for one record and "0 events" or "500 events" otherwise.
 */
const count = ({ length }: readonly object[]): string => `${length} event${length === 1 ? '' : 's'}`;

function heartbeatPeriod(appSettings: Pick<AppSettingsService, 'getSetting'>): number {
  const period = Number(appSettings.getSetting(appSettingKeys.KEY_HEARTBEAT_FREQUENCY).value);
  // Text is accepted if it is a number: "120000" gives 120,000. 59,999 is too short and gives the
  // default, and so does "often", because it becomes NaN and a comparison with NaN is false.
  return period >= SHORTEST_HEARTBEAT_MS ? period : timing.APP_CONFIGURATION_ANALYTICS_HEARTBEAT;
}
