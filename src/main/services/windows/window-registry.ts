/*
 * Holds the windows by id and answers which of them fit a query. query works in ids, while find
 * and childrenOf turn ids into windows through entries, which drops those no longer held. Family
 * ties live in the windows themselves; add and remove only keep the parent's list in step.
 */
import { type WindowQuery } from '@shared/models';
import { type AppWindow } from './app-window/app-window';
import { WindowResult } from './app-window/window-result';

/** The open windows, oldest first. */
export class WindowRegistry {
  private readonly windows = new Map<number, AppWindow>();

  get all(): AppWindow[] {
    return [...this.windows.values()];
  }

  get(id: number | undefined): AppWindow | undefined {
    return id === undefined ? undefined : this.windows.get(id);
  }

  /** Adds the window to its parent's family. */
  add(window: AppWindow): void {
    this.windows.set(window.id, window);
    this.get(window.parentId)?.addChild(window.id);
  }

  remove(window: AppWindow): void {
    // Children of the removed window stay registered until they are removed themselves.
    this.windows.delete(window.id);
    this.get(window.parentId)?.removeChild(window.id);
  }

  childrenOf(id: number): AppWindow[] {
    return this.entries(this.get(id)?.getChildren() ?? []);
  }

  /** An empty field, which a page may well send, is no condition. */
  query(query?: WindowQuery | null): number[] {
    const { ids, types, payloadMatch, withChildren } = query ?? {};
    if (!ids && !types && !payloadMatch) return [...this.windows.keys()];
    // Different fields narrow each other, while the values within one field are alternatives.
    const matching = this.all.filter(
      (window) =>
        (!ids?.length || ids.includes(window.id)) &&
        (!types?.length || types.includes(window.type)) &&
        (!payloadMatch?.length || payloadMatch.some((values) => window.matches(values))),
    );
    // Direct children only, placed after the matches; the set drops repeats among them.
    const children = withChildren ? new Set(matching.flatMap((window) => window.getChildren())) : [];
    return [...matching.map(({ id }) => id), ...children];
  }

  find(query?: WindowQuery | null): WindowResult {
    return new WindowResult(this.entries(this.query(query)));
  }

  private entries(ids: readonly number[]): AppWindow[] {
    return ids.flatMap((id) => this.get(id) ?? []);
  }
}
