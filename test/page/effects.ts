import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { vi } from 'vitest';

/** Runs the effects of what is on the page already: until then nothing has the focus or listens. */
export function runEffects(): void {
  // Whatever is rendered next, the effects of what was rendered before come first.
  flushSync(() => createRoot(document.createElement('div')).render(null));
}

/** What a test has waited for to be on the page is then ready for use. */
const { waitFor } = vi;
vi.waitFor = async (callback, options) => {
  const result = await waitFor(callback, options);
  runEffects();
  return result;
};
