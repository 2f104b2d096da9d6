import { type Phrase, reasonOfError, say } from '../model/page/index.ts';
import type { ChromeBrowser } from './chrome/chrome-browser.ts';
import type { ChromePage } from './chrome/chrome-page.ts';
import { isGone } from './chrome/script-worlds.ts';
import { soon } from './chrome/waiting.ts';

/** How long after its documents a closed tab is told of. */
const closingMs = 500;

/** What has broken off somebody's work in a page. */
export async function describeBreak(
  error: unknown,
  browser: ChromeBrowser,
  page: ChromePage | undefined,
): Promise<Phrase> {
  if (!browser.isConnected()) return say`The test browser was closed while the step ran.`;
  if (isGone(error) || page?.isClosed()) {
    const isClosed = await soon(() => !page || page.isClosed() || undefined, closingMs);
    return isClosed ? say`The tab was closed while the step ran.` : say`The page changed while the step ran.`;
  }
  return reasonOfError(error);
}
