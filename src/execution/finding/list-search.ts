import type { ElementSelector, FindElementDescriptor } from '../../model/page/index.ts';
import type { Finding, FindWish } from './finding.ts';
import type { Search } from './search.ts';

/** After this time the element is looked for in long lists, too. */
const patienceMs = 1500;
const longestSearchMs = 6000;

/**
 * Long lists hold only what is near what they show: in place of the element there is none, or one that resembles it,
 * until the list is scrolled.
 */
export async function lookInLists(
  run: Search & { look(find: FindElementDescriptor, wish?: FindWish): Promise<Finding> },
  find: FindElementDescriptor,
  wish: FindWish = {},
): Promise<Finding> {
  const { frame, session } = run;
  const { selector } = find.findTarget;
  const isLimited = wish.patienceMs !== undefined || wish.expectMissing;
  if (isLimited || !(selector?.text || selector?.value_of) || session.retriesAreOff)
    return run.look(find, wish);
  const search = (): Promise<boolean | undefined> =>
    session.hosts
      .call(frame, 'scrollToRecorded', [selector, longestSearchMs], longestSearchMs)
      .catch(() => false);
  let early: ReturnType<typeof search> | undefined;
  const timer = setTimeout(() => {
    early = search();
  }, patienceMs);
  const finding = await run.look(find, wish).finally(() => clearTimeout(timer));
  // Nothing may be pressed while a list is still scrolled.
  const hasCome = await early;
  const healed = 'target' in finding && finding.target.find.healedSelector;
  const isRight = 'target' in finding && (!healed || (healed as ElementSelector).text === selector.text);
  if (isRight && hasCome === undefined) return finding;
  // Lists draw other entries in the same elements as they are scrolled.
  return isRight || hasCome || (await search()) ? await run.look(find, wish) : finding;
}
