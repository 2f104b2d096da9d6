/** How to use something, or where somebody is in it, is no name for it: "To check this option, press Space". */
const help = /\b(?:press|activate)\b.*\b(?:to|for)\b|^to\b.*\bpress\b|\bas you type\b|^cursor at\b/i;
/** Of a text that the page has not found in its own language: "$t:inputField", "forms.person.name". */
const keyOfText = /^\$?[a-z][\w-]*(?:[.:][a-z][\w-]*)+$/i;
/** Arrows, stars, icons, and signs that close or fold something, which are written beside a name. */
const signs = String.raw`[\p{So}\p{Sk}←-⇿⋮⋯*•·»›×–—\s]+`;
const signsAround = new RegExp(`^${signs}|${signs}$`, 'gu');

export const isHelp = (text: string | undefined): boolean => help.test(text ?? '');

export const isKeyOfText = (text: string): boolean =>
  keyOfText.test(text) && (/^\$|[a-z][A-Z]/.test(text) || text.split(/[.:]/).length > 2);

/** As people would say it; empty where it is no name for anybody. */
export function tellingName(text: string): string {
  const said = text
    .split(/(?<=[.!?])\s+|;\s*(?=press\b)/i)
    .filter(sentence => !isHelp(sentence))
    .join(' ');
  if (isKeyOfText(said)) return '';
  const bare = said.replace(signsAround, '').replace(/\s*:$|\s+\.$/, '');
  return /\p{L}/u.test(bare) ? bare : said.trim();
}
