import { MobilePlatformEnum } from '../../../api/models/index.ts';
import { ToldError } from '../../../model/page/index.ts';
import { ancestorsOf, type PageSourceElement, type PageSourceElementsMap } from '../../shared/page-source.ts';
import { MOBILE_WEBVIEW_TYPES } from '../../shared/vocabulary.ts';
import { parseMobilePlatform } from '../session/device-tools.ts';

/** The type of a piece of an iOS screen that is none of the known widgets. */
const other = 'XCUIElementTypeOther';
const staticText = 'XCUIElementTypeStaticText';

const areaOf = ({ width, height }: PageSourceElement): number => width * height;

/** The smallest first: it is the one that the person sees under the pointer. */
const sortTargets = (candidates: readonly PageSourceElement[]): PageSourceElement[] =>
  [...candidates].sort((a, b) => areaOf(a) - areaOf(b));

/** Without what the platform adds to the screen by itself. */
function adjustTargets(candidates: readonly PageSourceElement[], platform: string): PageSourceElement[] {
  const isIos = parseMobilePlatform(platform) === MobilePlatformEnum.Ios;
  const isScrollBar = ({ type, name }: PageSourceElement) => type === other && name?.includes('scroll bar');
  return candidates.filter(candidate => !isIos || !isScrollBar(candidate));
}

/** The element that a tap means, of all that lie under it. */
export function chooseTarget(
  candidates: readonly PageSourceElement[],
  platform: string,
  elements: PageSourceElementsMap,
): PageSourceElement {
  const [first] = adjustTargets(sortTargets(candidates), platform);
  if (!first)
    throw new ToldError('Adjusted possible targets array is empty', 'trainer:trainer.mobile.no.target');
  const isBareContainer =
    platform === MobilePlatformEnum.Ios && first.type === other && !first.label && !first.name;
  if (!isBareContainer) return first;
  const texts = first.vornMetadata.childrenIds
    .flatMap(id => elements[id] ?? [])
    .filter(({ type, name, label }) => type === staticText && (name || label));
  // A container without a name stands for the one text in it.
  return texts.length === 1 ? texts[0]! : first;
}

export const sourceContainsWebView = (source: string): boolean =>
  MOBILE_WEBVIEW_TYPES.some(type => source.includes(`<${type}`) || source.includes(`"${type}"`));

const isElementInsideWebView = (element: PageSourceElement, elements: PageSourceElementsMap): boolean =>
  ancestorsOf(element, elements).some(({ type }) => MOBILE_WEBVIEW_TYPES.includes(type));

interface SourceMetrics {
  isElementWithinParentsBounds: boolean;
  isElementInsideWebView: boolean;
  /** The element that sticks out, and the one that it sticks out of, as JSON; empty where none does. */
  elementNotWithinBounds: string;
  parentNotWithinBounds: string;
  elementType: string;
  parentElementType: string;
}

const isWithin = (inner: PageSourceElement, outer: PageSourceElement): boolean =>
  inner.x >= outer.x &&
  inner.y >= outer.y &&
  inner.x + inner.width <= outer.x + outer.width &&
  inner.y + inner.height <= outer.y + outer.height;

export function getSourceMetricsFromChosenTarget(
  chosen: PageSourceElement,
  elements: PageSourceElementsMap,
): SourceMetrics {
  const line = [chosen, ...ancestorsOf(chosen, elements)];
  const at = line.findIndex((element, index) => {
    const parent = line[index + 1];
    return parent !== undefined && !isWithin(element, parent);
  });
  return {
    isElementWithinParentsBounds: at < 0,
    isElementInsideWebView: isElementInsideWebView(chosen, elements),
    elementNotWithinBounds: at < 0 ? '' : JSON.stringify(line[at]),
    parentNotWithinBounds: at < 0 ? '' : JSON.stringify(line[at + 1]),
    elementType: chosen.type,
    parentElementType: line[1]?.type ?? '',
  };
}
