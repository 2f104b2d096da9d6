/**
 * The address of a step: its position in the test's own list, then, for a step inside a reusable flow, its
 * position in that flow's list. A position one past the last step is the insertion point at the end.
 */
export type StepIndex = number[];

export function indexEqual(a: StepIndex, b: StepIndex): boolean {
  return a.length === b.length && a.every((position, level) => position === b[level]);
}

/** The order of the step list: a flow step comes before the steps inside it. */
export function compareIndices(a: StepIndex, b: StepIndex): number {
  for (let level = 0; level < Math.min(a.length, b.length); level++) {
    if (a[level] !== b[level]) return a[level]! - b[level]!;
  }
  return a.length - b.length;
}

export const indexLessThan = (a: StepIndex, b: StepIndex): boolean => compareIndices(a, b) < 0;
export const indexGreaterThan = (a: StepIndex, b: StepIndex): boolean => compareIndices(a, b) > 0;

/** Both address positions in the same list, through the same flow step. */
export function inSameFlowInstance(a: StepIndex, b: StepIndex): boolean {
  return a.length === b.length && indexEqual(a.slice(0, -1), b.slice(0, -1));
}
