import { membersOf } from '../../model/page/dom/index.ts';
import { isOwnElement } from './own-elements.ts';
import { pageRhythm, wayOf } from './page-rhythm.ts';

/** What nobody sees. */
const unseen = /^(?:aria-.*|data-.*|for|id|name|role|tabindex)$/;
/** How pages show where the pointer and the keyboard are. */
const passingLook = /active|focus|hover|keyboard|mouse|pointer|press|ripple|touch/i;

/** Of one node. */
interface Changes {
  /** How often in each way, with what was there before the first time. */
  ways: Map<string, { count: number; before: string | null }>;
  added: Set<Node>;
  removed: Set<Node>;
}

/**
 * Whether the page shows something else since then that stays: not a button that lights up for a moment, nor what goes on
 * there whether somebody does something or not.
 */
export class LastingChange {
  private readonly from = performance.now();
  private readonly changes = new Map<Node, Changes>();
  private readonly stop = pageRhythm.follow(records => this.note(records));

  /** `last`: of what was done just before, and may still go on. */
  constructor(private last?: LastingChange) {}

  end(): boolean {
    this.stop();
    const hasChanged = [...this.changes].some(
      ([node, changes]) => isShown(node) && this.hasChanged(node, changes),
    );
    this.last = undefined;
    return hasChanged;
  }

  private hasChanged(node: Node, { ways, added, removed }: Changes): boolean {
    const milliseconds = performance.now() - this.from;
    const others = [...ways].filter(
      ([way, { count }]) =>
        !this.last?.changes.get(node)?.ways.has(way) && !pageRhythm.explains(node, way, count, milliseconds),
    );
    return others.some(([way, { before }]) =>
      /^[+-]/.test(way) ? hasOtherParts(node, added, removed) : looksOther(node, way, before),
    );
  }

  private note(records: MutationRecord[]): void {
    for (const record of records) {
      const { target, oldValue, addedNodes, removedNodes } = record;
      const known = this.changes.get(target) ?? { ways: new Map(), added: new Set(), removed: new Set() };
      this.changes.set(target, known);
      const way = wayOf(record);
      const { count = 0, before = oldValue } = known.ways.get(way) ?? {};
      known.ways.set(way, { count: count + 1, before });
      for (const node of addedNodes) known.added.add(node);
      for (const node of removedNodes) known.removed.add(node);
    }
  }
}

function isShown(node: Node): boolean {
  const element = node instanceof Element ? node : (node.parentElement ?? (node as ShadowRoot).host);
  if (!element?.isConnected || isOwnElement(element)) return false;
  const { width, height } = membersOf(element).getBoundingClientRect();
  return width > 1 && height > 1 && membersOf(element).checkVisibility({ visibilityProperty: true });
}

function looksOther(node: Node, attribute: string, before: string | null): boolean {
  if (node instanceof CharacterData) return node.data !== before;
  if (unseen.test(attribute) || node === document.body || node === document.documentElement) return false;
  const now = membersOf(node as Element).getAttribute(attribute);
  return attribute === 'class' ? lastingLooks(now) !== lastingLooks(before) : now !== before;
}

const lastingLooks = (classes: string | null): string =>
  (classes ?? '')
    .split(/\s+/)
    .filter(name => name && !passingLook.test(name))
    .sort()
    .join(' ');

/** Pages also draw anew what stays as it is. */
function hasOtherParts(parent: Node, added: ReadonlySet<Node>, removed: ReadonlySet<Node>): boolean {
  const gone = [...removed].filter(each => !each.isConnected && !added.has(each) && isPart(each));
  const come = [...added].filter(each => each.parentNode === parent && isPart(each) && isShown(each));
  const now = [...parent.childNodes];
  return (
    come.some(each => !gone.some(other => other.isEqualNode(each))) ||
    gone.some(each => !now.some(other => other.isEqualNode(each)))
  );
}

const isPart = (node: Node): boolean =>
  node instanceof Element ? !isOwnElement(node) : Boolean(node.textContent?.trim());
