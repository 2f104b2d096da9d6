import { type BodyToShow, beginningOf, toDisplayText } from './display-text.ts';

/** Does in its own thread what would hold up the window. Of a long text the beginning comes first. */
self.onmessage = ({ data }: MessageEvent<BodyToShow>) => {
  const beginning = beginningOf(data);
  if (beginning) self.postMessage(beginning);
  self.postMessage(toDisplayText(data));
};
