import type { SelectionTarget } from '../../trainer/store/slices/selections.ts';
import type { ContentStore } from './content-store.ts';
import { ElementPicker, type ElementSelection } from './handlers/element-picker.ts';
import type { OverlayHandler } from './handlers/overlay-handler.ts';
import { QueryOverlayHandler } from './handlers/query-overlay-handler.ts';

/** What covers the frame while a form asks for an element; one thing at a time. */
export class SelectionMode {
  private handler: OverlayHandler | undefined;

  constructor(private readonly store: ContentStore) {}

  pick(selection: ElementSelection): void {
    this.show(new ElementPicker(selection, this.store));
  }

  /** A picked element with others like it: the user says in the form which of them was meant. */
  showTarget(target: SelectionTarget): void {
    const group = asGroup(target);
    if (!group) return;
    const shown =
      this.handler instanceof QueryOverlayHandler ? this.handler : new QueryOverlayHandler(this.store);
    if (shown !== this.handler) this.show(shown);
    shown.update(group);
  }

  /** Draws it anew. */
  refresh(): void {
    this.handler?.register();
    this.handler?.handleScroll();
  }

  end(): void {
    this.handler?.unregister();
    this.handler = undefined;
  }

  private show(handler: OverlayHandler): void {
    this.end();
    this.handler = handler;
    handler.register();
  }
}

/** Nothing for an element of another frame: its paths mean something else here. */
function asGroup(target: SelectionTarget): SelectionTarget | undefined {
  if (target.selectionType === 'element_group' || target.findDescriptor?.primarySelectors) return target;
  const { frameId, tabId } = target.contextInfo ?? {};
  const here = window.__vornFrameInfo;
  if (String(frameId) !== String(here?.frameId) || tabId !== here?.pageId) return undefined;
  const repeats = target.selectorSearchResult?.selectionRepeats ?? [];
  return {
    ...target,
    selectionType: 'element_group',
    elementHighlights: repeats.map(({ index, chosen, targetSelector }) => ({
      index,
      role: chosen ? 'chosen' : 'other',
      xpath: targetSelector.xpath ?? '',
    })),
  };
}
