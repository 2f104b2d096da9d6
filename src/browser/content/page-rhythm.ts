import { watchPage } from './components.ts';

/** By then a page has answered to what somebody did. */
const answerMs = 400;
const remembered = 6;

export const anyChange = { attributes: true, characterData: true, childList: true, subtree: true };
const anyChangeWithOld = { ...anyChange, attributeOldValue: true, characterDataOldValue: true };

/** When something changed, for each node and each way in which it does. */
interface ChangeTimes {
  get(node: Node): Map<string, number[]> | undefined;
  set(node: Node, times: Map<string, number[]>): unknown;
}

/** A list may get entries by itself, and lose one with a press. */
export function wayOf({
  type,
  attributeName,
  addedNodes: [added],
  removedNodes: [removed],
}: MutationRecord): string {
  if (type !== 'childList') return `${attributeName}`;
  return added ? `+${added.nodeName}` : `-${removed?.nodeName}`;
}

/** What comes at once is one change. */
export function addTimes(known: ChangeTimes, records: MutationRecord[], now: number): void {
  for (const record of records) {
    const ways = known.get(record.target) ?? new Map<string, number[]>();
    const way = wayOf(record);
    const times = ways.get(way) ?? [];
    if (times.at(-1) !== now) times.push(now);
    known.set(record.target, ways.set(way, times));
  }
}

/** Knows what a page changes again and again by itself, as clocks and live counters do. */
class PageRhythm {
  private times = new WeakMap<Node, Map<string, number[]>>();
  private readonly observer = new MutationObserver(records => this.note(records));
  /** Since when somebody does something: what changes then may be an answer. */
  private busyFrom: number | undefined;
  private busyMs = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private listening = new AbortController();
  private readonly followers = new Set<(records: MutationRecord[]) => void>();

  register(): void {
    watchPage(this.observer, anyChangeWithOld);
    this.listening = new AbortController();
    const options = { capture: true, signal: this.listening.signal };
    for (const type of ['pointerdown', 'keydown', 'wheel']) addEventListener(type, this.begin, options);
    for (const type of ['pointerup', 'pointercancel', 'keydown', 'wheel', 'drop', 'dragend'])
      addEventListener(type, this.settle, options);
    // The browser cancels the pointer with it, and goes on with the drag.
    addEventListener('dragstart', event => setTimeout(() => this.begin(event)), options);
  }

  unregister(): void {
    this.listening.abort();
    this.end();
    this.observer.disconnect();
    this.times = new WeakMap();
  }

  /** Whether it would have changed as often without anybody's doing. */
  explains(node: Node, way: string, count: number, milliseconds: number): boolean {
    const times = this.times.get(node)?.get(way) ?? [];
    if (times.length < 2) return false;
    const last = times.at(-1)!;
    const usualGap = (last - times[0]!) / (times.length - 1);
    return this.now() - last <= 4 * usualGap && count <= 1 + (2 * milliseconds) / usualGap;
  }

  /** Of a component that came after the last look. */
  see(root: ShadowRoot): void {
    this.observer.observe(root, anyChangeWithOld);
  }

  /** Hands on all that changes from now on, until it is called off: nobody else has to watch the page for it. */
  follow(follower: (records: MutationRecord[]) => void): () => void {
    this.note(this.observer.takeRecords());
    this.followers.add(follower);
    return () => {
      this.note(this.observer.takeRecords());
      this.followers.delete(follower);
    };
  }

  /** Stands still while somebody does something. */
  private now(): number {
    return (this.busyFrom ?? performance.now()) - this.busyMs;
  }

  private readonly begin = ({ isTrusted }: Event): void => {
    if (!isTrusted) return;
    this.note(this.observer.takeRecords());
    clearTimeout(this.timer);
    this.busyFrom ??= performance.now();
  };

  private readonly settle = ({ isTrusted }: Event): void => {
    if (!isTrusted) return;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.end(), answerMs);
  };

  private end(): void {
    clearTimeout(this.timer);
    if (this.busyFrom !== undefined) this.busyMs += performance.now() - this.busyFrom;
    this.busyFrom = undefined;
    // The page may have other components by now.
    watchPage(this.observer, anyChangeWithOld);
  }

  private note(records: MutationRecord[]): void {
    if (records.length) for (const follow of this.followers) follow(records);
    if (this.busyFrom !== undefined || !records.length) return;
    addTimes(this.times, records, this.now());
    for (const { target } of records)
      for (const times of this.times.get(target)!.values()) if (times.length > remembered) times.shift();
  }
}

export const pageRhythm = new PageRhythm();
