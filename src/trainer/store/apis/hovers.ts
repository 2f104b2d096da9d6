import { createBaseEventMessage } from '../../../model/page/dom/index.ts';

export const RECEIVE_HOVER = 'RECEIVE_HOVER';
export const REMOVE_HOVER = 'REMOVE_HOVER';

interface WithHovers {
  hover: { hoverXpathToIndex: Readonly<Record<string, number>> };
}

/**
 * The pointer is over an element: the path of hovers goes on to it, or back to where it was before.
 * For hosts that watch the pointer themselves.
 */
export function handleHover(
  element: Element,
  xPath: string,
  timeStamp: number,
  dispatch: (action: { type: string; [field: string]: unknown }) => void,
  { hover }: WithHovers,
): void {
  if (Object.hasOwn(hover.hoverXpathToIndex, xPath)) {
    dispatch({ type: REMOVE_HOVER, hoverIndex: hover.hoverXpathToIndex[xPath] });
  } else {
    const eventMessage = createBaseEventMessage(element, 'record', 'hover', xPath, timeStamp);
    dispatch({ type: RECEIVE_HOVER, eventMessage });
  }
}
