import { compareStringsAsWordSets } from '../../trainer/store/apis/frames.ts';

/** The element that holds a frame, as a page has reported it. */
export interface FrameSelectorInfo {
  id?: string;
  elementId?: string;
  name?: string;
  src?: string;
  class_name?: string;
  className?: string;
  [field: string]: unknown;
}

/** What a recorded step keeps of such an element. */
export interface FrameSelector {
  id?: string;
  name?: string;
  src?: string;
  class_name?: string;
}

type Mark = (selector: FrameSelector, frame: FrameSelectorInfo) => boolean;

/** A weaker mark counts only where no frame has a stronger one. */
const marks: Mark[] = [
  ({ id, name }, frame) => (!!id && (frame.id ?? frame.elementId) === id) || (!!name && frame.name === name),
  ({ src }, frame) => !!src && frame.src === src,
  ({ class_name }, frame) => compareStringsAsWordSets(frame.class_name ?? frame.className, class_name),
];

export function findMatches<Frame extends { selectorInfo: FrameSelectorInfo }>(
  frames: readonly Frame[],
  selector: FrameSelector,
): Frame[] {
  for (const isMeant of marks) {
    const found = frames.filter(({ selectorInfo }) => isMeant(selector, selectorInfo));
    if (found.length) return found;
  }
  return [];
}
