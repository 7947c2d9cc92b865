export interface TimePart {
  readonly amount: number;
  readonly unit: string;
}

const part = (amount: number, unit: string): TimePart => ({ amount, unit: amount === 1 ? unit : `${unit}s` });

/** In at most two parts: from an hour on without seconds. Nothing once the time is over. */
export function readableTimeLeft(milliseconds: number): TimePart[] {
  if (milliseconds < 0) return [];
  const seconds = Math.floor(milliseconds / 1000);
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60];
  const parts =
    hours > 0
      ? [part(hours, 'hour'), part(minutes, 'minute')]
      : [part(minutes, 'minute'), part(seconds % 60, 'second')];
  const told = parts.filter(({ amount }) => amount > 0);
  return told.length > 0 ? told : [part(0, 'second')];
}
