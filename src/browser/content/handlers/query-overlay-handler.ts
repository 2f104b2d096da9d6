/*
 * Marks the elements that a selection target stands for and, for a query, writes what was found
 * back to the store. A new target comes in through update, which remembers it and goes one of two
 * ways: a group is found by its xpaths, anything else by running its query. The remembered target
 * is what scrolling and the repeating timer draw from again, so neither needs to be handed one.
 */
import { type ElementFullSelectorCache, elementToSelector } from '../../../find/index.ts';
import {
  createXPathFromElement,
  findAllByQuery,
  getAttributePropertyMap,
  getCssPropertyMap,
  getInputTypeFromElement,
  getTagNameFromElement,
} from '../../../model/page/dom/index.ts';
import { FindType } from '../../../model/page/index.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import type { ContentStore } from '../content-store.ts';
import {
  compareElements,
  highlightSimilarElements,
  isExcludedFromHighlights,
} from '../overlay/group-highlight.ts';
import { MarkedElements } from '../overlay/marked-elements.ts';
import { OverlayHandler } from './overlay-handler.ts';

const lookPeriodMs = 100;

/** Shows which elements a selection target means: a group of similar ones, or what a query of the user's finds. */
export class QueryOverlayHandler extends OverlayHandler {
  selectorTarget: SelectionTarget = {};
  private group: MarkedElements | undefined;
  /**
   * Where the group was when its marks were last drawn; the timer compares against it.
   */
  private groupPlace = '';
  private following: ReturnType<typeof setInterval> | undefined;

  constructor(store: ContentStore, selectorCache?: ElementFullSelectorCache) {
    super('', store, selectorCache, 'Query Overlay Handler');
  }

  /** The marks go with their elements, whatever moves these. */
  override register(): void {
    super.register();
    // Without this, registering twice would leave the first interval running with nothing left to
    // stop it by.
    clearInterval(this.following);
    this.following = setInterval(() => {
      // Draws again only when the place differs from the one noted, so a group at rest costs one
      // comparison every 100 ms. Before the first group there is nothing to compare.
      if (this.group && this.group.place() !== this.groupPlace) this.highlightGroup(this.selectorTarget);
    }, lookPeriodMs);
  }

  override unregister(): void {
    clearInterval(this.following);
    super.unregister();
  }

  update(target: SelectionTarget): void {
    this.selectorTarget = target;
    if (target.selectionType === 'element_group') this.highlightGroup(target);
    else this.highlightTheElements(target);
  }

  private highlightGroup({ elementHighlights = [] }: SelectionTarget): void {
    this.group ??= new MarkedElements(elementHighlights.map(({ xpath }) => xpath));
    const highlights = elementHighlights.map(each => ({ ...each, element: this.group!.find(each.xpath) }));
    highlightSimilarElements(highlights, highlights.length > 0);
    this.groupPlace = this.group.place();
  }

  highlightTheElements(target: SelectionTarget): void {
    const { findDescriptor } = target;
    const type = findDescriptor?.type;
    const found = this.find(target);
    // Filtering makes a new array, so the sorting leaves the found list as it was.
    const matches = (found ?? []).filter(element => !isExcludedFromHighlights(element)).sort(compareElements);
    const chosen = this.getElementByFindType(matches, type);
    // Something matches, but the find type names neither the first, the last nor all: store and
    // marks stay as they are. An empty result goes on, and the marks are then drawn from an empty
    // list.
    if (matches.length && !chosen && type !== FindType.FIND_ALL) return;
    // No usable query stores an empty target, while a query that finds nothing stores the target
    // as it was given.
    this.store.dispatch({
      type: 'B_SET_SELECTION_TARGET',
      target: found ? this.describe(target, matches, chosen) : {},
    });
    highlightSimilarElements(
      matches.map((element, index) => ({
        index,
        role: element === chosen ? 'chosen' : 'other',
        element,
      })),
    );
  }

  /** Nothing at all: there is no query, or the user is still writing it. */
  private find({ findDescriptor }: SelectionTarget): Element[] | undefined {
    try {
      return findDescriptor?.primarySelectors && findAllByQuery(findDescriptor.primarySelectors);
    } catch {
      return undefined;
    }
  }

  private describe(
    target: SelectionTarget,
    matches: Element[],
    chosen: Element | undefined,
  ): SelectionTarget {
    if (!matches.length) return target;
    // Elements themselves cannot leave the page.
    if (!chosen) return { ...target, elements: matches.map(createXPathFromElement) };
    // The selector goes in twice: by itself, and over the attributes, where its entries win under
    // the same name.
    const selector = elementToSelector(chosen);
    return {
      ...target,
      tagName: getTagNameFromElement(chosen),
      inputElementType: getInputTypeFromElement(chosen),
      findDescriptor: { ...target.findDescriptor, foundElementSelectors: selector },
      availableAttrProps: { ...getAttributePropertyMap(chosen), ...selector },
      availableCssProps: getCssPropertyMap(chosen),
    };
  }

  getElementByFindType(elements: readonly Element[], findType: string | undefined): Element | undefined {
    // First and last go by the sorted order. Of three matches these are index 0 and index 2; for
    // any other type, or an empty list, the result is undefined.
    if (findType === FindType.FIND_FIRST) return elements[0];
    return findType === FindType.FIND_LAST ? elements.at(-1) : undefined;
  }

  /**
   * Scrolling takes the whole way again, so for a query the elements are searched anew and the
   * store is told again.
   */
  override handleScroll(): void {
    this.update(this.selectorTarget);
  }
}
