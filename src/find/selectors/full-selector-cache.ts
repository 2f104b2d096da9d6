import { elementAtOwnPath, getElementByXpath } from '../../model/page/dom/index.ts';
import { type ElementSelector, uuidV4 } from '../../model/page/index.ts';
import { FindResultLogSeverity, FindResultLogType } from '../match/constants.ts';
import { elementToSelector } from '../match/element-to-selector.ts';
import type { Logger } from '../report/logger.ts';
import { ElementSelectorStore } from './element-selector-store.ts';

/**
 * Remembers how elements were found through an ancestor, so that acting on one again needs no new search for
 * a good selector. A chain is the target's selector followed by its ancestor's.
 */
export class ElementFullSelectorCache extends ElementSelectorStore {
  readonly fullSelectorsByUuid = new Map<string, ElementSelector[]>();

  /** How a target hangs on its ancestor does not tell elements apart. */
  static removeAncestorRelationProperties(selector: ElementSelector): ElementSelector {
    const { relative_xpath: _, findable_ancestor_uuid: __, ...own } = selector;
    return own;
  }

  override matchingSelector(a: ElementSelector, b: ElementSelector): boolean {
    const { removeAncestorRelationProperties: withoutAncestor } = ElementFullSelectorCache;
    return a.xpath === b.xpath && super.matchingSelector(withoutAncestor(a), withoutAncestor(b));
  }

  addFullSelector(selectors: ElementSelector | readonly ElementSelector[]): ElementSelector[] | undefined {
    const chain = [selectors].flat().map(({ selector_type: _, ...selector }) => ({
      ...selector,
      uuid: selector.uuid || uuidV4(),
    }));
    const [target] = chain;
    if (!target) return undefined;
    this.addSelector(chain);
    this.fullSelectorsByUuid.set(target.uuid, chain);
    return chain;
  }

  /** The chain of the element, as long as its ancestor still stands where it stood and looks the same. */
  fullSelectorFor(
    selector: ElementSelector,
    logger: Logger,
    root: Node = document,
  ): ElementSelector[] | undefined {
    const chain = this.fullSelectorsByUuid.get(this.selectorFor(selector)?.uuid ?? '');
    const ancestor = chain?.[1];
    return !ancestor || this.isIn(root, ancestor, logger) ? chain : undefined;
  }

  fullSelectorForElement(element: Element, logger: Logger): ElementSelector[] | undefined {
    return this.fullSelectorFor(readElement(element), logger, element.getRootNode());
  }

  private isIn(root: Node, selector: ElementSelector, logger: Logger): boolean {
    const { xpath = '' } = selector;
    try {
      const element =
        root instanceof ShadowRoot
          ? elementAtOwnPath(xpath, root)
          : getElementByXpath(xpath, document, false);
      return element != null && this.matchingSelector(selector, readElement(element));
    } catch (error) {
      if (!(error instanceof DOMException)) throw error;
      logger.logInternal(
        'ElementFullSelectorCache',
        FindResultLogType.Error,
        FindResultLogSeverity.Error,
        `DOMException caught in fullSelectorFor function. Error: ${error}`,
      );
      return false;
    }
  }
}

/** What the page looks like around an element does not tell it apart, and takes long to read. */
function readElement(element: Element): ElementSelector {
  return elementToSelector(element, undefined, undefined, false);
}
