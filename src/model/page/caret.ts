import { fieldsOf } from './variables/value-functions.ts';

/** Where the caret stands in what an editor holds, or what is selected there, with the letters beside it in its line. */
export interface Caret {
  from: number;
  to: number;
  before: string;
  after: string;
}

export interface WithCaret {
  /** Where it stood when the step was recorded: by then the page, or a search, may have put it anywhere. */
  caret?: Caret;
}

const lettersAround = 20;

export const caretIn = (text: string, from: number, to: number): Caret => ({
  from,
  to,
  before: text
    .slice(Math.max(from - lettersAround, 0), from)
    .split('\n')
    .at(-1)!,
  after: text.slice(to, to + lettersAround).split('\n')[0]!,
});

/** From the record that a verb takes as its argument. */
export function withCaretIn(argument: unknown): WithCaret {
  const { from, to, before, after } = fieldsOf(fieldsOf(argument).caret);
  const isCaret =
    [from, to].every(Number.isInteger) && [before, after].every(text => typeof text === 'string');
  return isCaret ? { caret: { from, to, before, after } } : {};
}

/** Where the caret belongs in the text as it is now; nothing where the letters beside it have changed, or stand there twice. */
export function placeOfCaret(text: string, { from, to, before, after }: Caret): number | undefined {
  const fits = (at: number) => {
    const now = caretIn(text, at, at + to - from);
    return now.before === before && now.after === after;
  };
  if (fits(from)) return from;
  const [known, way] = before ? [before, before.length] : [after, from - to];
  if (!known) return undefined;
  const places: number[] = [];
  for (let at = text.indexOf(known); at >= 0; at = text.indexOf(known, at + 1))
    if (fits(at + way)) places.push(at + way);
  return places.length === 1 ? places[0] : undefined;
}
