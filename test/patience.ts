import { vi } from 'vitest';

/** These take no setting, and give up after a second: less than a screen may need that is loaded first. */
for (const name of ['waitFor', 'waitUntil'] as const) {
  const wait = vi[name] as (callback: () => unknown, options: object) => Promise<unknown>;
  const patiently = (callback: () => unknown, options: number | object = {}) =>
    wait(callback, { timeout: 50_000, ...(typeof options === 'number' ? { timeout: options } : options) });
  Object.assign(vi, { [name]: patiently });
}
