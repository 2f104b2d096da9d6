import { createFindOneSelector, elementToSelector, Logger } from '../../find/index.ts';
import { createIgnoredDomElement, VORN_OVERLAY_ID } from '../../model/page/dom/index.ts';
import {
  type ElementSelector,
  type FindDescriptor,
  FindType,
  isStandardSelector,
  uuidV4,
  type WebViewFind,
} from '../../model/page/index.ts';

/** What the person has clicked on in the page of a web view. */
export interface WebViewPick {
  webViewDescriptor: { webView: WebViewFind };
  window: {
    visualViewportScale: number;
    visualViewportWidth: number;
    visualViewportOffsetLeft: number;
    visualViewportOffsetTop: number;
  };
  /** In the page's viewport. */
  elementBoundingClientRect: Omit<DOMRectReadOnly, 'toJSON'>;
}

/** What the main process calls in the page. */
interface WebViewPicker {
  lastWebViewDescriptor: WebViewPick | undefined;
  /** A pick is read once. */
  getLastWebViewDescriptor(): WebViewPick | undefined;
  reset(): void;
  hideOverlay(): void;
}

declare global {
  var __vornixInit: boolean | undefined;
  var __vornix: WebViewPicker | undefined;
}

const largestZIndex = 2 ** 31 - 1;
const style = `width: 100%;height: 100%;top:0;left:0;position: fixed;z-index: ${largestZIndex};`;

/** Covers the page, so that a click picks what lies below instead of using it. */
export function startPicker(): void {
  if (globalThis.__vornixInit) throw new Error('Script already loaded and initialized');
  const logger = new Logger();
  const start = () => {
    // Put in twice while the page was loading, only one of them begins.
    if (!globalThis.__vornixInit) initialize(logger);
  };
  if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', start, true);
  else start();
}

function initialize(logger: Logger): void {
  const overlay = createIgnoredDomElement('div');
  overlay.id = VORN_OVERLAY_ID;
  overlay.setAttribute('style', style);
  const picker: WebViewPicker = {
    lastWebViewDescriptor: undefined,
    getLastWebViewDescriptor() {
      const pick = picker.lastWebViewDescriptor;
      picker.lastWebViewDescriptor = undefined;
      return pick;
    },
    reset() {
      picker.lastWebViewDescriptor = undefined;
      overlay.style.display = '';
    },
    hideOverlay() {
      overlay.style.display = 'none';
    },
  };
  overlay.addEventListener('click', ({ clientX, clientY }) => {
    picker.hideOverlay();
    const element = document.elementFromPoint(clientX, clientY);
    if (element) picker.lastWebViewDescriptor = describe(element, logger);
  });
  document.body.append(overlay);
  globalThis.__vornixInit = true;
  globalThis.__vornix = picker;
}

/** Recordings and what the service learns know a selector by its uuid. */
const identified = (selector: ElementSelector): ElementSelector => ({
  ...selector,
  uuid: selector.uuid || uuidV4(),
});

function findTargetOf(element: Element, logger: Logger): FindDescriptor {
  const selector = createFindOneSelector(element, logger).chosenElementSelectorCandidate?.selector as
    | ElementSelector
    | ElementSelector[]
    | undefined;
  if (Array.isArray(selector) && selector[0] && selector[1]) {
    const [target, ancestor] = selector.map(identified);
    return { selector: target!, auxiliaryDescriptors: [{ selector: ancestor! }] };
  }
  if (isStandardSelector(selector)) return { selector: identified(selector), type: FindType.FIND_ONE };
  return { selector: identified(elementToSelector(element)) };
}

function describe(element: Element, logger: Logger): WebViewPick {
  const { visualViewport } = window;
  const { x, y, width, height, top, right, bottom, left } = element.getBoundingClientRect();
  const pick: WebViewPick = {
    webViewDescriptor: {
      webView: {
        descriptor: { findType: FindType.FIND_ONE, findTarget: findTargetOf(element, logger) },
        title: document.title,
        url: location.href,
      },
    },
    window: {
      visualViewportScale: visualViewport?.scale ?? 1,
      visualViewportWidth: visualViewport?.width ?? window.outerWidth,
      visualViewportOffsetLeft: visualViewport?.offsetLeft ?? 0,
      visualViewportOffsetTop: visualViewport?.offsetTop ?? 0,
    },
    elementBoundingClientRect: { x, y, width, height, top, right, bottom, left },
  };
  // What was picked leaves the page as text.
  return JSON.parse(JSON.stringify(pick));
}
