import { DeviceFirmwareUpdateState as State } from '@shared/models';

/** What users read while an update runs. */
export interface UpdatePhase {
  readonly title: string;
  readonly canBeAborted?: boolean;
}

/** A running update is in one of these phases; the other states come before it or after it. */
export const updatePhases: Record<State, UpdatePhase | undefined> = {
  [State.None]: undefined,
  [State.Preparing]: { title: 'Preparing the update', canBeAborted: true },
  [State.Downloading]: { title: 'Downloading the firmware', canBeAborted: true },
  [State.Starting]: { title: 'Starting the update' },
  [State.Progress]: { title: 'Updating' },
  [State.FinishedWithNoAction]: undefined,
  [State.RequirePostInstallAction]: undefined,
  [State.Error]: undefined,
};
