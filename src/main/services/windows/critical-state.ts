/** Who can keep the program in the critical state: the pages of a window (by its id), updates, the diagnostics report. */
export type CriticalHolder = number | 'updates' | 'report';

/**
 * While anyone holds it, the program must not be closed or distracted. Each holder lets go for itself only, so a
 * finished report doesn't end the protection of a running update.
 */
export class CriticalState {
  private readonly holders = new Set<CriticalHolder>();

  get isOn(): boolean {
    return this.holders.size > 0;
  }

  isHeldBesides(holder: CriticalHolder): boolean {
    return [...this.holders].some((other) => other !== holder);
  }

  set(holder: CriticalHolder, holds: boolean): void {
    if (holds) this.holders.add(holder);
    else this.holders.delete(holder);
  }
}
