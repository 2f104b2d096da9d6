import type { ElementSelector } from '../../model/page/index.ts';
import { normalizeTextForMatching } from '../match/matching.ts';
import { partOf, playsSamePart } from './parts.ts';
import { splitWords } from './surroundings.ts';

/** What people call an element, wherever the page keeps it. What is called first says most. */
const nameKeys = ['text', 'aria_label', 'slot_text', 'title_attr', 'alt', 'label'] as const;
const fieldNameKeys = ['label', 'aria_label', 'placeholder', 'title_attr', 'alt'] as const;
/** A list without a name is known by what it offers. */
const listNameKeys = ['aria_label', 'title_attr', 'text'] as const;

export type Words = readonly string[];

/** The same words with other numbers. */
export const sameWords = 0.9;
/** One has all the words of the other. */
export const similarNames = 0.6;

/**
 * From 0 to 1: how much the names of two elements have in common, whichever attributes the page writes them in. An
 * element without words is known by its icon. Absent where neither was recorded.
 */
export function compareNames(recorded: ElementSelector, found: ElementSelector): number | undefined {
  const [foremost, ...others] = namesOf(recorded);
  if (!foremost) {
    const icons = iconsOf(recorded);
    if (icons.length) return Number(iconsOf(found).some(icon => icons.includes(icon)));
    return !isField(recorded) && hasName(found) ? 0 : undefined;
  }
  const now = namesOf(found);
  if (!now.length && isField(found)) return similarNames;
  // Fields may share a hint, and links a tooltip: the foremost name of one has to be a name of the other.
  const pairs = [...now.map(name => [foremost, name]), ...others.map(name => [name, now[0] ?? []])];
  return Math.max(0, ...pairs.map(([a, b]) => compareWords(a!, b!)));
}

/** Whether an element that stands where the recorded one is expected can be that one. */
export const mayBeCalled = (recorded: ElementSelector, found: ElementSelector): boolean =>
  playsSamePart(recorded, found) && (compareNames(recorded, found) ?? 1) >= similarNames;

export const hasName = (selector: ElementSelector): boolean => namesOf(selector).length > 0;

const isField = (selector: ElementSelector): boolean => !['pressed', 'shown'].includes(partOf(selector));

function namesOf(selector: ElementSelector): Words[] {
  const keys = partOf(selector) === 'select' ? listNameKeys : isField(selector) ? fieldNameKeys : nameKeys;
  const caption = selector.tag_name === 'input' && !isField(selector) ? selector.value : undefined;
  return [caption, ...keys.map(key => selector[key])].map(wordsOf).filter(words => words.length > 0);
}

/** The signs that a text is made of are as good as a drawing. */
function iconsOf(selector: ElementSelector): string[] {
  if (isField(selector)) return [];
  return `${selector.icon_id ?? ''} ${selector.text ?? ''}`.split(/\s+/).filter(Boolean);
}

/**
 * A name that was only made longer or shorter is similar: "Save" may become "Save all changes". One of which a word was
 * replaced is another one: "First name" is not "Last name". Numbers may change: "Inbox 12" is "Inbox 14".
 */
function compareWords(before: Words, now: Words): number {
  if (before.length === now.length && before.every(word => now.includes(word))) return 1;
  const areWords = before.some(isLetters) && now.some(isLetters);
  const [then, there] = !areWords ? [before, now] : [before.filter(isLetters), now.filter(isLetters)];
  const kept = then.filter(word => there.includes(word)).length;
  if (!kept || kept < Math.min(then.length, there.length)) return 0;
  return sameWords * Math.max((2 * kept) / (then.length + there.length), similarNames / sameWords);
}

const isLetters = (word: string): boolean => /\p{L}/u.test(word);

/** Each word once, without signs: "To:" is "To", and a plus or a cross is a drawing. */
const wordsOf = (text: unknown): Words => [
  ...new Set(splitWords(normalizeTextForMatching(String(text ?? '')))),
];
