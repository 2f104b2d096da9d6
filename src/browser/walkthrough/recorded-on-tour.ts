import { getNextStepIndex, getRecordedSteps } from '../../trainer/store/selectors.ts';
import { deleteStep } from '../../trainer/store/slices/recording-state/actions.ts';
import { dispatch, getState } from '../../trainer/store/store.ts';

/** How long the test was when the guide came to each step in the page: what is done again stands in the test once. */
export class RecordedOnTour {
  private readonly lengths = new Map<number, number>();

  /** From here on the page remembers what was done in it. */
  keep(): void {
    this.lengths.clear();
  }

  reach(stepIndex: number, isToBeDoneAgain: boolean): void {
    const before = this.lengths.get(stepIndex);
    for (const later of this.lengths.keys()) if (later > stepIndex) this.lengths.delete(later);
    if (before === undefined) this.lengths.set(stepIndex, getRecordedSteps(getState()).length);
    else if (isToBeDoneAgain) this.takeBack(getRecordedSteps(getState()).length - before);
  }

  /** The last recorded steps stand right before the cursor. */
  private takeBack(count: number): void {
    for (let taken = 0; taken < count; taken++) {
      const next = getNextStepIndex(getState());
      const last = next.at(-1)!;
      if (last > 0) dispatch(deleteStep([...next.slice(0, -1), last - 1]));
    }
  }
}
