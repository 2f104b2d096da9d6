import { isNestableElement } from '../text/template-patterns.ts';
import { uuidV4 } from '../uuid.ts';

/** What every stored selector has in common. */
interface StorableSelector {
  uuid?: string | undefined;
  selector_type?: string | undefined;
}

export interface StoredSelector<Selector> {
  holder: { selector: Selector };
  context?: unknown;
}

// biome-ignore lint/suspicious/noExplicitAny: a store that is only passed on may hold any kind
type Any = any;

/**
 * The selectors of one recording by uuid. Whoever generates an equivalent selector again gets the stored
 * record, so all steps that act on one element share its identity.
 */
export abstract class SelectorStore<Selector extends StorableSelector = Any, Prototype = Any> {
  /** A plain record: stores are sent to windows and back as JSON. */
  selectors: Record<string, StoredSelector<Selector>> = {};

  abstract buildSelector(prototype: Prototype): Selector | Selector[];

  generateSelector(prototype: Prototype, context?: unknown): Selector | Selector[] | undefined {
    const generated = listOf(this.buildSelector(prototype)).map(selector => {
      const known = this.selectorFor(selector, context);
      if (known?.uuid) return this.takeAgain(known, selector);
      selector.uuid ||= uuidV4();
      this.keep(selector.uuid, { holder: { selector }, context });
      return selector;
    });
    return generated.length > 1 ? generated : generated[0];
  }

  /** What a step gets that acts on an element of an earlier one. */
  protected takeAgain(known: Selector, _selector: Selector): Selector {
    return known;
  }

  selectorFor(selector: Selector, context?: unknown): Selector | undefined {
    return Object.values(this.selectors).find(
      stored => stored.context === context && this.matchingSelector(selector, stored.holder.selector),
    )?.holder.selector;
  }

  matchingSelector(a: Selector, b: Selector): boolean {
    return a === b;
  }

  /** Takes `selector_type` off the given records themselves. */
  addSelector(selectors: Selector | Selector[]): void {
    for (const selector of listOf(selectors)) {
      if (!isNestableElement(selector)) continue;
      delete selector.selector_type;
      if (selector.uuid) this.keep(selector.uuid, { holder: { selector } });
    }
  }

  /** Takes in what another store holds. */
  addStore({ selectors }: SelectorStore<Selector>): void {
    for (const [uuid, stored] of Object.entries(selectors)) this.keep(uuid, stored);
  }

  protected keep(uuid: string, stored: StoredSelector<Selector>): void {
    this.selectors[uuid] = stored;
  }

  getSelector(uuid: string): Selector | undefined;
  getSelector<Fallback>(uuid: string, fallback: Fallback): Selector | Fallback;
  getSelector(uuid: string, fallback?: unknown): unknown {
    return Object.hasOwn(this.selectors, uuid) ? this.selectors[uuid]!.holder.selector : fallback;
  }

  keys(): string[] {
    return Object.keys(this.selectors);
  }
}

export class IdentityPrototypeSelectorStore<
  Selector extends StorableSelector = Any,
> extends SelectorStore<Selector> {
  buildSelector(prototype: Any): Selector | Selector[] {
    return prototype;
  }
}

function listOf<T>(value: T | T[]): T[] {
  return Array.isArray(value) ? value : [value];
}
