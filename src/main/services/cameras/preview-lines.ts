import { type enumStreamType } from '@shared/models';

/** A preview that shows a camera's stream, or waits for its turn. */
export interface Preview {
  readonly id: string;
  readonly windowId: number;
}

interface Audience {
  pauseStream(previewId: string, isNewWindow: boolean): void;
  streamReady(previewId: string): void;
}

/**
 * A camera's stream is shown by one preview at a time: the first of its line. Each preview stands in a line once.
 */
export class PreviewLines {
  /** By camera and stream. A line stays when it has become empty, until its camera is detached. */
  private readonly lines = new Map<string, Map<enumStreamType, Preview[]>>();

  constructor(private readonly audience: Audience) {}

  /** Lets the preview wait unless it does already, and tells whether it is its turn. */
  join(deviceId: string, type: enumStreamType, preview: Preview): boolean {
    const line = this.line(deviceId, type);
    if (!line.some(({ id }) => id === preview.id)) line.push(preview);
    return line[0].id === preview.id;
  }

  /** Puts the preview in front. Whoever was there is told to pause and comes next. */
  takeOver(deviceId: string, type: enumStreamType, preview: Preview, isNewWindow: boolean): void {
    const line = this.line(deviceId, type);
    const [before] = line;
    const others = line.filter(({ id }) => id !== preview.id);
    line.splice(0, line.length, preview, ...others);
    if (before && before.id !== preview.id) this.audience.pauseStream(before.id, isNewWindow);
  }

  leave(deviceId: string, type: enumStreamType, previewId: string): void {
    const line = this.lines.get(deviceId)?.get(type);
    if (line) this.remove(line, ({ id }) => id === previewId);
  }

  leaveWithWindow(windowId: number): void {
    for (const lines of this.lines.values())
      for (const line of lines.values()) this.remove(line, (preview) => preview.windowId === windowId);
  }

  first(deviceId: string, type: enumStreamType): string | undefined {
    return this.lines.get(deviceId)?.get(type)?.[0]?.id;
  }

  /** Those whose turn it is, one for each stream of the camera. */
  active(deviceId: string): string[] {
    const lines = [...(this.lines.get(deviceId)?.values() ?? [])];
    return lines.flatMap(([first]) => (first ? [first.id] : []));
  }

  hasLineBeside(deviceId: string, type: enumStreamType): boolean {
    return [...(this.lines.get(deviceId)?.keys() ?? [])].some((other) => other !== type);
  }

  forget(deviceId: string): void {
    this.lines.delete(deviceId);
  }

  private line(deviceId: string, type: enumStreamType): Preview[] {
    const lines = this.lines.get(deviceId) ?? new Map<enumStreamType, Preview[]>();
    const line = lines.get(type) ?? [];
    this.lines.set(deviceId, lines.set(type, line));
    return line;
  }

  /** The next one hears that it is its turn. */
  private remove(line: Preview[], isGoing: (preview: Preview) => boolean): void {
    const [before] = line;
    const staying = line.filter((preview) => !isGoing(preview));
    line.splice(0, line.length, ...staying);
    if (line[0] && line[0] !== before) this.audience.streamReady(line[0].id);
  }
}
