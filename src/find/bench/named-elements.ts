/** What somebody who looks at a page would call its elements. Nothing here is taken from the finder. */

const pressable =
  'a, button, input:not([type=hidden]), select, textarea, summary, [role=button], [role=tab], [role=menuitem]';
const byQuery = 'css:';
const longestLoadMs = 20_000;
const settleMs = 1000;

const isShown = (element: Element) => {
  const { width, height } = element.getBoundingClientRect();
  return width > 2 && height > 2 && getComputedStyle(element).visibility === 'visible';
};

function nameOf(element: HTMLElement): string {
  const { labels, placeholder, title, value } = element as HTMLInputElement;
  const isCaptioned = element.matches('[type=submit], [type=button]');
  const names = [
    // biome-ignore lint/performance/useDomNodeTextContent: people read what is shown.
    element.matches('select') ? '' : element.innerText,
    // biome-ignore lint/performance/useDomNodeTextContent: people read what is shown.
    labels?.[0]?.innerText,
    element.getAttribute('aria-label'),
    placeholder,
    title,
    isCaptioned && value,
    element.querySelector('img')?.alt,
  ];
  const name = names.find(each => each && each.trim() !== '') || '';
  return name.replace(/\s+/g, ' ').trim();
}

/** "Search", "More info #2" for the second of that name, or a query for what people know by its looks. */
function findCalled(call: string): Element | undefined {
  if (call.startsWith(byQuery)) return document.querySelector(call.slice(byQuery.length)) ?? undefined;
  const [, name, nth = '1'] = /^(.*?)(?: #(\d+))?$/.exec(call)!;
  const all = Array.from(document.querySelectorAll<HTMLElement>(pressable)).filter(isShown);
  return all.filter(element => nameOf(element) === name)[Number(nth) - 1];
}

/** Applications draw themselves by scripts, and ask their servers first. */
export async function findAllCalled(calls: string[]): Promise<Element[]> {
  let missing = calls;
  for (const latest = Date.now() + longestLoadMs; Date.now() < latest; await pause(settleMs)) {
    missing = calls.filter(call => !findCalled(call));
    if (missing.length) continue;
    await pause(settleMs);
    return calls.map(call => findCalled(call)!);
  }
  throw new Error(`Nothing in ${location.href} is called ${missing.join(', ')}`);
}

const pause = (ms: number) => new Promise(resolve => setTimeout(resolve, ms));
