import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { VORN_HIGHLIGHT_ID, VORN_OVERLAY_ID } from '../../../model/page/dom/index.ts';
import type { ContentStore } from '../content-store.ts';
import { removeSelectionOverlay, renderSelectionOverlay } from '../overlay/selection-overlay.ts';
import { ContentEventHandler } from './content-event-handler.ts';

export const isTopFrame = (): boolean => window === window.parent;

/** Covers the frame for as long as an element is being picked. */
export class OverlayHandler extends ContentEventHandler {
  protected overlay: HTMLElement | undefined;

  constructor(
    protected overlayText = '',
    store: ContentStore,
    selectorCache?: ElementFullSelectorCache,
    name = 'Overlay Handler',
    protected requestAttention = false,
    protected overlaySubtext?: string,
  ) {
    super(undefined, name, store, selectorCache);
    this.listenTo('scroll', () => this.handleScroll());
  }

  override register(): void {
    removeSelectionOverlay();
    const { isInProgress } = this.store.getState().walkthrough;
    this.overlay = isTopFrame()
      ? renderSelectionOverlay(this.overlayText, this.requestAttention, isInProgress, this.overlaySubtext)
      : renderSelectionOverlay('', false, isInProgress);
    super.register();
  }
  override unregister(): void {
    super.unregister();
    removeSelectionOverlay();
    this.overlay = undefined;
  }

  handleScroll(): void {}

  /** Over a frame the overlay steps aside: the frame has its own. */
  checkAndApplyIframeHandling({ clientX, clientY }: Pick<MouseEvent, 'clientX' | 'clientY'>): void {
    const isOverFrame = this.hasFrameInCoordinates(document, clientX, clientY, new Set());
    this.overlay?.style.setProperty('pointer-events', isOverFrame ? 'none' : 'auto');
  }

  hasFrameInCoordinates(root: DocumentOrShadowRoot, x: number, y: number, visited: Set<Element>): boolean {
    const ownIds: readonly string[] = [VORN_OVERLAY_ID, VORN_HIGHLIGHT_ID];
    const elements = root.elementsFromPoint(x, y).filter(element => !ownIds.includes(element.id));
    return elements.some(element => {
      if (element.tagName === 'IFRAME' || element.tagName === 'FRAME') return true;
      if (!element.shadowRoot || visited.has(element)) return false;
      visited.add(element);
      return this.hasFrameInCoordinates(element.shadowRoot, x, y, visited);
    });
  }

  shouldIgnoreClicks(): boolean {
    return this.overlay?.style.pointerEvents === 'none';
  }
}
