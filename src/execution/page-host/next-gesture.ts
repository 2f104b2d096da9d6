/** In the page's own world it is known what the page is waiting for. */
export const nextGesture = 'vorn-next-gesture';

/** A press or a text is about to come: nobody is so quick that the page would still wait whether the last press was a double one. */
export const beginGesture = (): boolean => dispatchEvent(new Event(nextGesture));
