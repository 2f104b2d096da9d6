import { type BodyToShow, toDisplayText } from './display-text.ts';

/** Does in its own thread what would hold up the window. */
self.onmessage = ({ data }: MessageEvent<BodyToShow>) => self.postMessage(toDisplayText(data));
