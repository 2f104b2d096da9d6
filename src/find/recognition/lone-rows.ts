import { getTextAround, membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import { toShort } from './bystanders.ts';
import { wholes } from './cards.ts';
import { createRowSearch } from './find-row.ts';
import { isState } from './marks.ts';
import { isMendedPhrase } from './mended-names.ts';
import { isMadeLike } from './next-row.ts';
import { wordsOfDrawing } from './pictures.ts';
import type { RowComparison } from './row-comparison.ts';
import { rowsBeside } from './row-lists.ts';
import { buttons, hasWords, notSaid, type Phrase, phrasesOf, says, saysAll } from './row-texts.ts';
import { readBox, type Trait } from './traits.ts';
import { splitWords } from './words.ts';

/** Longer parts of a page are no rows, and have more to say. */
const longestBox = 250;
const mostTexts = 8;
const mostLevels = 6;
/** How far around a row is looked at how it is made. */
const levelsAround = 2;

/** "DE" */
const isShort = (words: string): boolean => words.length < 4 && !/\p{Script=Han}/u.test(words);
/** "Qty 1" */
const isCounted = (words: string): boolean => /^\p{L}+ \p{N}{1,2}$/u.test(words);

/** They are about whatever was done last. */
const passing =
  'dialog, [role=dialog], [role=alertdialog], [role=alert], [role=status], [aria-live], [class*=modal i], [class*=toast i], [class*=snackbar i]';
const rows = 'li, tbody > tr, [role=row], [role=listitem]';
/** "cart-item", "settings-row" */
const rowClass = /(?:^|[-_])card$|[a-z][-_]+(?:item|row|entry|record)$/i;

/** Who takes something away has to know what. */
const takesAway =
  /^(?:delete|remove|cancel|revoke|löschen|entfernen|stornieren|supprimer|retirer|annuler|eliminar|borrar|quitar|cancelar|elimina|rimuovi|annulla)$|削除|取り消|キャンセル/u;

/**
 * The only row of a list looks like any other box. This is what names the box around the only element of its name, with how
 * that is made, and how far out it is: "k3f9 2: visa; 4242".
 */
export function loneRowOf(element: Element): string | undefined {
  if (membersOf(element).closest(passing)) return undefined;
  const { getAttribute, textContent } = membersOf(element);
  const called = [
    textContent,
    ...['aria-label', 'title'].map(name => getAttribute.call(element, name)),
    wordsOfDrawing(element),
  ];
  const isTakenAway = splitWords(called.join(' ')).some(word => takesAway.test(word));
  if (!isTakenAway && !isInRow(element)) return undefined;
  const tools = toolsAround(element);
  let box = parentElementOf(element);
  for (let level = 1; box && level <= mostLevels; level++, box = parentElementOf(box)) {
    const { matches, querySelector, textContent } = membersOf(box);
    if (matches.call(box, wholes) || (textContent ?? '').length > longestBox || querySelector.call(box, 'h1'))
      return undefined;
    const said = readBox(box, tools);
    const names = namesAmong(said);
    if (said.length > mostTexts || isNamedBy(element, names, box)) return undefined;
    if (names.length) {
      const words = [names[0]!, ...said.filter(trait => isNumberOf(trait, names[0]!, said))].map(
        each => each.words,
      );
      return `${mouldOf(element, level)} ${level}: ${words.join('; ')}`;
    }
    // What stands around it is said of others, too.
    if (matches.call(box, rows)) return undefined;
    if (!tools.includes(box) && rowsBeside(box).some(other => isMadeLike(box!, other))) return undefined;
  }
  return undefined;
}

export const namesOfLoneRow = (recorded: string): Phrase[] =>
  recorded
    .slice(recorded.indexOf(': ') + 2)
    .split('; ')
    .map(splitWords);

/** Another release says other things in other boxes. In the same boxes, another name is another thing. */
export function createLoneRowComparison(recorded: string): (element: Element) => RowComparison {
  const [, mould, levels] = /^(\w+) (\d+):/.exec(recorded) ?? [];
  const phrases = namesOfLoneRow(recorded);
  return element => {
    if (mouldOf(element, Number(levels)) !== mould) return 'same';
    let box = element;
    for (let level = 0; level < Number(levels); level++) box = parentElementOf(box)!;
    // To tell names from all else takes long.
    if (saysAll(box, phrases.flat()) && phrases.every(phrase => says(phrasesOf(box), phrase))) return 'same';
    const now = readBox(box, toolsAround(element));
    const nowSaid = now.map(({ words }) => words.split(' '));
    const missing = phrases.filter(phrase => !says(nowSaid, phrase));
    if (!missing.length || !namesAmong(now).length) return 'same';
    return missing.every(phrase => nowSaid.some(other => isMendedPhrase(phrase, other))) ? 'mended' : 'other';
  };
}

/** The foremost first. Where nothing else names it, a number does. "Rosenhof 1" is a name where the row begins with it. */
function namesAmong(said: readonly Trait[]): Trait[] {
  const isTelling = ({ kind, words }: Trait, at: number) =>
    kind === 'name' && !isShort(words) && (at === 0 || !isCounted(words));
  const names = said.filter(isTelling);
  return names.length
    ? names.toSorted((a, b) => b.rank - a.rank)
    : said.filter(({ kind }) => kind === 'number');
}

/** The page says so: a row of a table, a "card" among "cards". */
function isInRow(element: Element): boolean {
  let box = parentElementOf(element);
  for (let level = 1; box && level <= mostLevels; level++, box = parentElementOf(box)) {
    const { matches, classList } = membersOf(box);
    if (matches.call(box, wholes)) return false;
    if (matches.call(box, rows) || Array.from(classList).some(name => rowClass.test(name))) return true;
    const around = parentElementOf(box);
    const listNames = around ? Array.from(membersOf(around).classList) : [];
    if (Array.from(classList).some(name => listNames.some(list => isListOf(name, list)))) return true;
  }
  return false;
}

/** "kanban-card" in "board__cards" */
function isListOf(name: string, list: string): boolean {
  const thing = partsOf(name).at(-1) ?? '';
  const all = [`${thing}s`, `${thing}es`, `${thing.replace(/y$/, 'ie')}s`];
  return partsOf(list).some(part => all.includes(part));
}

const partsOf = (name: string): string[] => name.toLowerCase().split(/[-_]+/).filter(Boolean);

/** "1044 Log-in fails", "Visa •••• 4242" */
const isNumberOf = (trait: Trait, name: Trait, said: readonly Trait[]): boolean =>
  trait.kind === 'number' && (said.indexOf(trait) < said.indexOf(name) || /[•*]/.test(trait.text));

/** Where nothing but links and buttons stands in a box, they say what can be done. */
function toolsAround(element: Element): Element[] {
  const row = membersOf(element).localName === 'a' ? undefined : createRowSearch()(parentElementOf(element));
  const found = [element];
  let box = parentElementOf(element);
  while (box && box !== row && !hasWords(box, `a, ${notSaid}`)) {
    found.push(box);
    box = parentElementOf(box);
  }
  return found;
}

/** "Tenancy Act" in a list of laws, unlike "Cancel order" in a list of orders, which stands behind the customer. */
function isNamedBy(element: Element, [first]: readonly Trait[], box: Element): boolean {
  const { matches, textContent } = membersOf(element);
  if (!first || matches.call(element, buttons) || !textContent?.trim()) return false;
  return !says([splitWords(getTextAround(element, box).before)], first.words.split(' '));
}

/** How the boxes around it are made, as a short number. */
function mouldOf(element: Element, levels: number): string {
  const parts: string[] = [];
  for (
    let part = parentElementOf(element);
    part && parts.length < levels + levelsAround;
    part = parentElementOf(part)
  ) {
    const { localName, classList } = membersOf(part);
    parts.push([localName, ...Array.from(classList).filter(name => !isState(name))].join('.'));
  }
  return toShort(parts.join(' '));
}
