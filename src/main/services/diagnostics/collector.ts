import { type DiagnosticsArchive } from './diagnostics-archive';

/** Knows one source of what helps to find a fault. */
export interface Collector {
  /** Done when all entries have been added; a source that isn't there has none. */
  appendToArchive(archive: DiagnosticsArchive): Promise<void>;
}

export const SOURCE = 'diagnostics.service';
