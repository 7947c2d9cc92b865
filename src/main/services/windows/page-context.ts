import { type PushedOf } from '@shared/contract';
import { AppGeneralEvents, EventsDescriptor } from '@shared/events';

const pageContexts = [
  EventsDescriptor.ShowUpdatesPage,
  EventsDescriptor.ShowPairingPage,
  EventsDescriptor.ShowHelpPage,
  EventsDescriptor.ShowFeedbackPage,
  EventsDescriptor.ShowSettingsPage,
  AppGeneralEvents.ShowDevice,
] as const;

/** Leads the main window to one of its pages; the arguments say what the page is to show. */
export type PageContext = (typeof pageContexts)[number];
export type PageContextArgs = PushedOf<PageContext>;

export const isPageContext = (channel: unknown): channel is PageContext =>
  (pageContexts as readonly unknown[]).includes(channel);
