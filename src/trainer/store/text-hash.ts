import { uuidV4, withIdSource } from '../../model/page/index.ts';

/** A short name for a text: the same in every process, and another one for any other text. */
export const hashOfText = (text: string): string => withIdSource(text, uuidV4);
