/** Workers and frameworks take a moment between two parts that they load. */
const quietMs = 100;
const longestMs = 1_500;

const pictures = /\.(?:ico|png|svg|jpe?g|gif|webp|avif)(?:[?#]|$)/i;

let isDrawn = false;
let changedAt = 0;
const observer = new MutationObserver(() => {
  changedAt = performance.now();
});

const loadedAt = (): number => {
  const [page] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return page?.loadEventEnd ?? 0;
};

/** From the first question on that somebody has about the page. */
export function watchFirstDrawing(): void {
  if (loadedAt() && performance.now() - loadedAt() > longestMs) isDrawn = true;
  else observer.observe(document, { subtree: true, childList: true });
}

/**
 * The browser calls a page loaded whose application still loads its own parts, or reads the document that it is to show:
 * its buttons are there, and do nothing yet. People see that it is empty.
 */
export async function awaitFirstDrawing(): Promise<void> {
  const since = loadedAt();
  if (isDrawn || !since) return;
  const isQuiet = () => performance.now() - Math.max(since, changedAt, lastPartSince(since)) >= quietMs;
  while (document.scripts.length && performance.now() < since + longestMs && !isQuiet())
    await new Promise(resolve => setTimeout(resolve, 10));
  observer.disconnect();
  isDrawn = true;
}

function lastPartSince(time: number): number {
  const parts = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
  const later = parts.filter(({ startTime, name }) => startTime > time && !pictures.test(name));
  return Math.max(0, ...later.map(({ startTime, responseEnd }) => Math.max(startTime, responseEnd)));
}
