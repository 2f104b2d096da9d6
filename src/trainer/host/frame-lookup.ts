import { compareStringsAsWordSets, isRootFrameId } from '../store/apis/frames.ts';
import type { FrameRecord } from '../store/slices/training-context.ts';

/** What a recorded step keeps of the element that holds a frame. */
export interface FrameSelector {
  id?: string;
  name?: string;
  src?: string;
  class_name?: string;
}

/** The first of the frames that is meant; a weaker mark counts where no frame has a stronger one. */
export function findFrame(
  frames: Record<string, FrameRecord>,
  ids: string[],
  selector: FrameSelector,
): string | undefined {
  const candidates = ids.filter(id => !isRootFrameId(id));
  for (const marks of [isNamedAs, hasSameSource, hasSameClasses]) {
    const found = candidates.find(id => marks(selector)(frames[id]!));
    if (found !== undefined) return found;
  }
  return undefined;
}

const isNamedAs =
  ({ id, name }: FrameSelector) =>
  ({ selectorInfo: frame }: FrameRecord): boolean =>
    (!!frame?.elementId && frame.elementId === id) || (!!frame?.name && frame.name === name);

const hasSameSource =
  ({ src }: FrameSelector) =>
  ({ selectorInfo: frame }: FrameRecord): boolean =>
    !!frame?.src && frame.src === src;

const hasSameClasses =
  ({ class_name }: FrameSelector) =>
  ({ selectorInfo: frame }: FrameRecord): boolean =>
    compareStringsAsWordSets(frame?.className, class_name);
