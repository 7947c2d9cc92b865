import type { CameraView } from './kit/camera-view';

/**
 * The strings behind the stage. Each part of the simulator registers what a test, or a person at the simulated
 * desktop, may do to it: plug a device in, make its next call fail, take the cloud away.
 */
export interface SimulatorPart {
  readonly name: string;
  /** Called with plain data; the result is sent back as plain data. */
  readonly commands: Readonly<Record<string, (...args: never[]) => unknown>>;
  /** Rows for the controls panel of the simulated desktop, read again after each `changed`. */
  panel?(): PanelRow[];
  /** The cameras that a page on the simulated desktop finds. */
  videoInputs?(): VideoInput[];
}

/** One stream of a plugged-in camera, as an operating system offers it to every program. */
export interface VideoInput {
  readonly id: string;
  readonly label: string;
  /** Another program has taken the camera for itself. */
  readonly isTaken: boolean;
  readonly view: CameraView;
  /** Somebody takes its picture until the answer is called. */
  open(): () => void;
}

export interface PanelRow {
  readonly label: string;
  readonly detail?: string;
  readonly buttons: readonly { label: string; command: string; args: readonly unknown[] }[];
}

export const button = (label: string, command: string, ...args: unknown[]) => ({ label, command, args });

interface Stage {
  parts: Map<string, SimulatorPart>;
  listeners: Set<() => void>;
}

// The parts are bundled separately and still share one stage: hence the global.
const key = Symbol.for('morva-pallex.simulator');
const holder = globalThis as { [key]?: Stage };
const stage: Stage = (holder[key] ??= { parts: new Map(), listeners: new Set() });

export function registerPart(part: SimulatorPart): void {
  stage.parts.set(part.name, part);
  changed();
}

/** Tells the panel that its rows have changed. */
export function changed(): void {
  for (const listener of stage.listeners) listener();
}

export function onChanged(listener: () => void): () => void {
  stage.listeners.add(listener);
  return () => stage.listeners.delete(listener);
}

export const parts = (): SimulatorPart[] => [...stage.parts.values()];

export const videoInputs = (): VideoInput[] => parts().flatMap((part) => part.videoInputs?.() ?? []);

const PART_START_MS = 60_000;

/** Parts come with the program's own start: whoever is early waits. */
async function started(partName: string): Promise<SimulatorPart | undefined> {
  const deadline = Date.now() + PART_START_MS;
  while (!stage.parts.has(partName) && Date.now() < deadline)
    await new Promise((resolve) => setTimeout(resolve, 20));
  return stage.parts.get(partName);
}

export async function command(partName: string, name: string, args: unknown[]): Promise<unknown> {
  const part = await started(partName);
  const run = part?.commands[name] as ((...args: unknown[]) => unknown) | undefined;
  if (!run) throw new Error(`The simulator has no command ${partName}.${name}`);
  return run(...args);
}
