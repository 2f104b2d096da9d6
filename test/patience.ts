import { vi } from 'vitest';

/** `vi.waitFor` takes no setting, and gives up after a second: less than a screen may need that is loaded first. */
const { waitFor } = vi;
vi.waitFor = (callback, options = {}) =>
  waitFor(callback, { timeout: 20_000, ...(typeof options === 'number' ? { timeout: options } : options) });
