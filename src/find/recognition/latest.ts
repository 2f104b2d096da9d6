import type { ElementSelector } from '../../model/page/index.ts';
import { getSelectorContextNode, isElementNode } from '../match/selector-variants.ts';
import { getNowInMillis } from '../selectors/clock.ts';
import { recognise } from './recognition.ts';
import type { Root } from './relatives.ts';

/** One look at the page serves the strategies that ask at the same time, for each ancestor and without one. */
const freshMs = 30;

let latest: { recorded: string; root: Root; time: number; element: Element | undefined } | undefined;

/** As `recognise`, wherever in the page the find runs. */
export function recogniseNow(selector: ElementSelector): Element | undefined {
  const contextNode = getSelectorContextNode(selector);
  const root = (isElementNode(contextNode) ? contextNode.getRootNode() : contextNode) as Root;
  const { currentContextNode: _, ...own } = selector;
  const recorded = JSON.stringify(own);
  const now = getNowInMillis();
  const isFresh = latest && now - latest.time <= freshMs && latest.element?.isConnected !== false;
  if (!isFresh || latest?.recorded !== recorded || latest.root !== root) {
    latest = { recorded, root, time: 0, element: recognise(own, root) };
    // Looking may have taken longer than that.
    latest.time = getNowInMillis();
  }
  return latest.element;
}
