import type { Off } from './desktop.ts';

/** The listeners of one event, called in the order in which they were set. */
export class Listeners<Args extends unknown[]> {
  private readonly set = new Set<{ listener: (...args: Args) => void }>();

  get size(): number {
    return this.set.size;
  }

  add(listener: (...args: Args) => void): Off {
    const entry = { listener };
    this.set.add(entry);
    return () => {
      this.set.delete(entry);
    };
  }

  emit(...args: Args): void {
    for (const { listener } of [...this.set]) listener(...args);
  }
}
