/** What has stayed different once something was dragged. */
export interface DragOutcome {
  /** The dragged thing itself, or only what it was dropped on. */
  changed: 'dragged' | 'target';
  /**
   * From the dragged thing to the target: how far out they had something in common, below 0 where the target came first. 0: one
   * lay in the other.
   */
  way: number;
  /** What the entries of a list say that it has come between, nothing at an end. */
  between?: readonly [before: string, after: string];
  /** What is written over that list. */
  list?: string;
}

/**
 * `done`: the page may have been in that state before. `back`: everything is as it was. `misplaced`: it has not come between the
 * recorded entries, which are both there. `elsewhere`: it has another place, and so may these.
 */
export type DragRepeat = 'same' | 'done' | 'back' | 'misplaced' | 'elsewhere';
