/** Between an edit and the undo that takes it back there may be a few presses, and several may be taken back. */
const furthestSteps = 10;

const isUndo = (line: string): boolean =>
  /undo/i.test(line) ||
  (/\.send_keys\(/.test(line) && /\bkey"?: ?"z"/i.test(line) && /\b(?:ctrl|meta)Key"?: ?true/.test(line));

/** Whether what a step does is soon taken back. `lines`: of the steps after it. */
export const isSoonUndone = (lines: readonly (() => string)[]): boolean =>
  lines.slice(0, furthestSteps).some(write => isUndo(write()));
