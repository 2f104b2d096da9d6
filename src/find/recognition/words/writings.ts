/** In words. */
const fewestWritten = 4;
/** "Kay Garland", "City Library" */
const properName = /^\p{Lu}[\p{L}'’.-]*(?: \p{Lu}[\p{L}'’.-]*){1,3}$/u;
/** "kay_g" */
const callName = /^@?\p{Ll}[\p{Ll}\d_.]+$/u;
const goesOn = /^[^\p{L}\p{N}]*\p{Ll}/u;

/** Whether each of them is called as people are. */
export const areFullNames = (texts: readonly string[]): boolean => texts.every(text => properName.test(text));

/** Whether a text may be what somebody has written or done: the next letter of the same person is another one. */
export const mayBeWrittenBy = (who: string, text: string): boolean =>
  (properName.test(who) || (callName.test(who) && !goesOn.test(text))) &&
  text.split(/\s+/).length >= fewestWritten;
