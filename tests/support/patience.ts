import { vi } from 'vitest';
import { WAIT_MS } from './limits';

// These two know no configuration, and give up after a second.
const { waitFor, waitUntil } = vi;
vi.waitFor = (check, limit = WAIT_MS) => waitFor(check, limit);
vi.waitUntil = (check, limit = WAIT_MS) => waitUntil(check, limit);
