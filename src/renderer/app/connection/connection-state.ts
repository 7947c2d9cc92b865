/*
 * Turns what is known about the connection into one state, and each state into the words, icon and
 * buttons of a notice. OfflineSnackComponent passes its signals through connectionState and looks
 * the result up in notices. Nothing is stored here, so the same input gives the same notice.
 */
import { type OnlineStatus } from './connection.service';

export type ConnectionState = OnlineStatus | 'reconnecting' | 'invalid-package_standalone';

export interface Connection {
  readonly status: OnlineStatus | undefined;
  readonly isRetrying: boolean;
  /** Unknown until the service process has answered. */
  readonly isStandalone: boolean | undefined;
}

export function connectionState({ status, isRetrying, isStandalone }: Connection): ConnectionState {
  // This goes first, so that nothing is claimed before both answers are in: even 'server-error'
  // gives 'offline' while isStandalone is undefined.
  if (status === undefined || isStandalone === undefined) return 'offline';
  // A retry hides any trouble, an invalid package included, but being online shows at once.
  if (isRetrying && status !== 'online') return 'reconnecting';
  // Only a standalone installation gets the notice with the 'update' button; a managed one is sent
  // to its administrator.
  if (status === 'invalid-package' && isStandalone) return 'invalid-package_standalone';
  return status;
}

export type NoticeButton = 'retry' | 'learn' | 'minimize' | 'update';

export interface Notice {
  readonly icon: 'check' | 'exclamation' | 'danger' | 'spinner';
  readonly text: string;
  readonly details?: string;
  readonly buttons: readonly NoticeButton[];
}

/**
 * The Record type makes the compiler ask for a notice whenever a state is added.
 */
export const notices: Record<ConnectionState, Notice> = {
  online: { icon: 'check', text: 'Connected to Morva Ondrix server', buttons: [] },
  reconnecting: {
    icon: 'spinner',
    text: 'Trying to reconnect to Morva Ondrix server',
    buttons: ['learn', 'minimize'],
  },
  offline: {
    icon: 'exclamation',
    text: 'Cannot connect to Morva Ondrix server',
    buttons: ['retry', 'learn', 'minimize'],
  },
  'server-error': {
    icon: 'exclamation',
    text: 'Unable to download configuration due to a network or server issue. Please check your connection or try again later.',
    buttons: ['retry', 'minimize'],
  },
  'invalid-package': {
    icon: 'danger',
    text: 'Your version of Morva Pallex is no longer supported.',
    details: 'To continue using Morva Pallex, contact your IT administrator to update to the latest version.',
    buttons: ['minimize'],
  },
  'invalid-package_standalone': {
    icon: 'danger',
    text: 'Your version of Morva Pallex is no longer supported',
    details: 'To continue using Morva Pallex, update to the latest version',
    buttons: ['minimize', 'update'],
  },
};
