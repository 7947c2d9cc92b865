import { type WindowType } from '@shared/models/windows';
import { type AppWindow } from './app-window';

/** The windows that a query found. */
export class WindowResult {
  constructor(private readonly windows: readonly AppWindow[] = []) {}

  get first(): AppWindow | undefined {
    return this.windows[0];
  }

  get all(): readonly AppWindow[] {
    return this.windows;
  }

  firstOfType(type: WindowType): AppWindow | undefined {
    return this.windows.find((window) => window.type === type);
  }

  /** The first window whose data has any one of the given values. */
  firstWithData(data: Record<string, unknown>): AppWindow | undefined {
    return this.windows.find((window) => window.matches(data));
  }
}
