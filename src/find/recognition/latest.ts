import type { ElementSelector } from '../../model/page/index.ts';
import { getSelectorContextNode, isElementNode } from '../match/selector-variants.ts';
import { getNowInMillis } from '../selectors/clock.ts';
import { inSlices } from '../selectors/in-steps.ts';
import type { Root } from './element/relatives.ts';
import { recognise, recogniseInSteps } from './recognition.ts';

/** Nothing tells when a style has drawn the page in another way, as at the end of a transition. */
const freshMs = 1000;
/** The page has work of its own: looking again and again takes a tenth of its time at most. */
const timesAsLong = 10;

interface Look extends Place {
  /** In milliseconds. */
  freshUntil: number;
  asked: number;
  element: Element | undefined;
  hasPageChanged: () => boolean;
}

interface Place {
  own: ElementSelector;
  root: Root;
  recorded: string;
}

let latest: Look | undefined;

/** As `recognise`, wherever in the page the find runs. One look serves all who ask until the page changes. */
export function recogniseNow(selector: ElementSelector): Element | undefined {
  const place = placeOf(selector);
  if (latest && isFresh(latest, place)) {
    latest.asked = getNowInMillis();
    return latest.element;
  }
  const finish = startLook(place);
  return finish(recognise(place.own, place.root));
}

/** The same for those who can wait, so that a large page goes on with its work. */
export async function recogniseInSlices(selector: ElementSelector): Promise<Element | undefined> {
  const place = placeOf(selector);
  if (latest && isFresh(latest, place)) {
    latest.asked = getNowInMillis();
    return latest.element;
  }
  const finish = startLook(place);
  return finish(await inSlices(recogniseInSteps(place.own, place.root)));
}

/** Who looks again and again has asked not long ago. */
const askedMs = 1000;

/** Before somebody asks again who cannot wait. */
export async function lookAgain(): Promise<void> {
  const look = latest;
  if (!look || getNowInMillis() - look.asked > askedMs || isFresh(look, look)) return;
  const finish = startLook(look, look.asked);
  finish(await inSlices(recogniseInSteps(look.own, look.root)));
}

function placeOf(selector: ElementSelector): Place {
  const contextNode = getSelectorContextNode(selector);
  const root = (isElementNode(contextNode) ? contextNode.getRootNode() : contextNode) as Root;
  const { currentContextNode: _, ...own } = selector;
  return { own, root, recorded: JSON.stringify(own) };
}

const isFresh = (look: Look, { recorded, root }: Place): boolean =>
  look.recorded === recorded &&
  look.root === root &&
  getNowInMillis() <= look.freshUntil &&
  !look.hasPageChanged();

function startLook(place: Place, asked?: number): (element: Element | undefined) => Element | undefined {
  const hasPageChanged = watch(place.root);
  const start = getNowInMillis();
  return element => {
    const now = getNowInMillis();
    const freshUntil = now + Math.max(freshMs, timesAsLong * (now - start));
    latest = { ...place, freshUntil, asked: asked ?? now, element, hasPageChanged };
    return element;
  };
}

/** Until its first change. */
function watch(root: Root): () => boolean {
  let hasChanged = false;
  const observer = new MutationObserver(() => {
    hasChanged = true;
    observer.disconnect();
  });
  observer.observe(root, { subtree: true, childList: true, attributes: true, characterData: true });
  return () => hasChanged || observer.takeRecords().length > 0;
}
