/** In words. */
const fewestWritten = 4;
/** "Kay Garland", "City Library", "kay_g" */
const writer = /^(?:\p{Lu}[\p{L}'’.-]*(?: \p{Lu}[\p{L}'’.-]*){1,3}|@?\p{Ll}[\p{Ll}\d_.]+)$/u;

/** Whether a text may be what somebody has written: the next letter of the same person is another one. */
export const mayBeWrittenBy = (who: string, text: string): boolean =>
  writer.test(who) && !/^[^\p{L}\p{N}]*\p{Ll}/u.test(text) && text.split(/\s+/).length >= fewestWritten;
