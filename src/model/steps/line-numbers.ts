interface CountedFlow {
  isShared: boolean;
  lines: number;
}

/** By which people know the lines of a test's flows: a shared flow is one step, and has steps of its own below it. */
export function numbersOfLines(flows: readonly CountedFlow[]): string[][] {
  let last = 0;
  return flows.map(({ isShared, lines }) => {
    if (isShared) last++;
    return Array.from({ length: lines }, (_, at) => (isShared ? `${last}.${at + 1}` : `${++last}`));
  });
}
