import type { MobilePlatformEnum } from '../../../api/models/index.ts';
import type { Size } from '../../../execution/mobile/contract.ts';
import { attributesOf, contentOf, selectorFor } from '../../../execution/mobile/element-selector.ts';
import { getCurrentTestEnvAndDriver } from '../../../execution/mobile/environment.ts';
import { appIn } from '../../../execution/mobile/front.ts';
import { createLabelReader } from '../../../execution/mobile/labels.ts';
import { namesOf } from '../../../execution/mobile/likeness.ts';
import { companyOf } from '../../../execution/mobile/place.ts';
import { createQuestionReader } from '../../../execution/mobile/questions.ts';
import { wordsOf } from '../../../execution/mobile/row-texts.ts';
import { createRowReader } from '../../../execution/mobile/rows.ts';
import { isMeasure, isState } from '../../../execution/mobile/states.ts';
import {
  FindType,
  type MobileElementSelector,
  type MobileFindElementDescriptor,
} from '../../../model/page/index.ts';
import type { ScreenPoint } from '../../../model/steps/script/index.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { dispatch } from '../../../trainer/store/store.ts';
import { setMobileElementInteractionInfo, setMobileLastFindCandidates } from '../../shared/actions.ts';
import { hasWords, isBarePart } from '../../shared/bare-parts.ts';
import { withoutCovered } from '../../shared/covered.ts';
import { elementIsNotVisibleOrDisplayed, shareOf } from '../../shared/geometry.ts';
import type { PageSourceElement, PageSourceElementsMap } from '../../shared/page-source.ts';
import { getHighestScoreAncestorSelector, signsOf } from './ancestors.ts';
import { chooseTarget, getSourceMetricsFromChosenTarget } from './choose-target.ts';
import { getCurrentPageSourceAndElementsMap } from './read-source.ts';

/** How steps find the element again. */
export function describeElement(
  element: PageSourceElement,
  elements: PageSourceElementsMap,
  platform: MobilePlatformEnum,
): MobileElementSelector {
  const app = appIn(elements);
  const attributes = { ...attributesOf(element, platform), ...(app && { app }) };
  const rows = createRowReader(elements);
  const content = contentOf(element, elements);
  const here = rows.here(element);
  const asked = createQuestionReader(elements, rows).askedAbove(here);
  const told = (by: Record<string, unknown>) =>
    selectorFor({ ...attributes, ...by, ...(asked && { asked }) }, platform);
  const row = rows.rowOf(here);
  const label = createLabelReader(elements, rows)(here).at(-1);
  // What is wrong with a field names nothing, nor does how many there are of something.
  const isValue = label?.isField || (label && rows.isOnlyText(here) && isFigureOf(label.text, wordsOf(here)));
  const isNamedByItself = row !== undefined && rows.saysName(element, row) && !isValue;
  if (isNamedByItself && (row.isListed || !hasWords(element) || rows.isWholeRow(here))) {
    const said = row.parts.flatMap(part => contentOf(part, elements));
    const signs = signsOf(row.isWritten ? { ...row, others: [], isAnyNeeded: false } : row);
    return told({ ...(hasWords(element) ? { row: said } : { content }), ...signs });
  }
  const around = getHighestScoreAncestorSelector(element, elements, platform);
  const ancestor = around?.android ?? around?.iOS;
  const button = rows.buttonAround(here);
  const inner = button && !Object.values(attributes).includes(button) && { inner: [button] };
  const isBare = !namesOf(attributes).length && !content.length;
  const company = isBare ? companyOf(element, elements) : undefined;
  return told({
    ...(ancestor && { ancestor }),
    ...inner,
    ...(company && { company }),
    ...(label && { labelledBy: label.text }),
  });
}

const isFigureOf = (label: string, text: string): boolean =>
  isMeasure(text) && !isMeasure(label) && !isState(label);

/** For a step of a mobile test. */
export const findOf = (selector: MobileElementSelector): MobileFindElementDescriptor => ({
  findType: FindType.FIND_ONE,
  findTarget: { selector },
});

/** What the forms of checks and variables offer of the element; its place is not among it. */
function valuesOf(element: PageSourceElement): Record<string, string> {
  // Android has the type under the name "class".
  const left = ['xpath', 'bounds', 'index', 'password', ...(element.class ? ['type'] : [])];
  const texts = Object.entries(element).filter(
    ([name, value]) => typeof value === 'string' && value && !left.includes(name),
  );
  return Object.fromEntries(texts) as Record<string, string>;
}

/** As the forms take a picked element. */
export const selectionTargetOf = (
  element: PageSourceElement,
  elements: PageSourceElementsMap,
  platform: MobilePlatformEnum,
): SelectionTarget => ({
  selectionType: 'element',
  findDescriptor: { type: FindType.FIND_ONE, selector: describeElement(element, elements, platform) },
  availableAttrProps: valuesOf(element),
});

interface IdentifiedElement {
  element: PageSourceElement;
  /** All of the screen. */
  elements: PageSourceElementsMap;
  /** Where the finger was, in the device's unit. */
  at: { x: number; y: number };
  find: MobileFindElementDescriptor;
  /** Where the finger was, as fractions of the element's size. */
  coordinatesWithinElement: ScreenPoint;
}

/** Everything on the screen that lies under the point. */
export function elementsAt(
  { xPercent, yPercent }: ScreenPoint,
  { width, height }: Size,
  elements: PageSourceElementsMap,
): PageSourceElement[] {
  const x = xPercent * width;
  const y = yPercent * height;
  return Object.values(elements).filter(
    element =>
      !elementIsNotVisibleOrDisplayed(element) &&
      !isBarePart(element, elements) &&
      x >= element.x &&
      x <= element.x + element.width &&
      y >= element.y &&
      y <= element.y + element.height,
  );
}

/**
 * The element that a gesture at this point of the screen means; the state knows of it until the gesture is over. Nothing
 * where the device did not describe its screen, which the person has been told.
 */
export async function identifyElementAt(point: ScreenPoint): Promise<IdentifiedElement | undefined> {
  const { env } = getCurrentTestEnvAndDriver();
  const { platformName: platform } = env.getConfig().app;
  const [source, size] = await Promise.all([getCurrentPageSourceAndElementsMap(), env.getWindowSize()]);
  if (!source) return undefined;
  const { pageSourceElementsMap: elements } = source;
  const candidates = withoutCovered(elementsAt(point, size, elements), elements);
  const element = chooseTarget(candidates, platform, elements);
  console.debug('Chosen element', getSourceMetricsFromChosenTarget(element, elements));
  const at = { x: point.xPercent * size.width, y: point.yPercent * size.height };
  const coordinatesWithinElement = {
    xPercent: shareOf(at.x - element.x, element.width),
    yPercent: shareOf(at.y - element.y, element.height),
  };
  dispatch(setMobileLastFindCandidates(candidates));
  dispatch(setMobileElementInteractionInfo({ element, coordinatesWithinElement }));
  const find = findOf(describeElement(element, elements, platform));
  return { element, elements, at, find, coordinatesWithinElement };
}
