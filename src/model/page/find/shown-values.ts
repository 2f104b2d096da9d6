import type { FindOptions, ShownValue } from './types.ts';

/** Shorter values stand everywhere by chance. */
const isTelling = (value: string): boolean => value.trim().length >= 3;
/** What these selectors hold says where an element is or which record it has, not what it says. */
const codes: readonly string[] = [
  'bounding_height',
  'bounding_width',
  'bounding_x',
  'bounding_y',
  'configuration',
  'findable_ancestor_uuid',
  'relative_xpath',
  'repeat_xpaths',
  'selector_type',
  'tag_name',
  'type',
  'uuid',
  'xpath',
];

/** Properties that hold what stands in the page in plain words: "HB-1042" as "hb 1042". */
const inPlainWords: readonly string[] = [
  'caption',
  'lone_row',
  'own_area',
  'own_column',
  'own_name',
  'own_row',
  'own_section',
  'row_linkage',
  'stands_by',
  'value_in_page',
  'value_of',
];

/** The values that are to be read in what was recorded of an element. */
export function findShownValues(recorded: unknown, candidates: readonly ShownValue[]): ShownValue[] {
  const shown = new Set<string>();
  const telling = candidates.filter(({ value }) => isTelling(value));
  rewriteValues(recorded, telling, each => {
    shown.add(each.variable);
    return each.value;
  });
  return telling.filter(({ variable }) => shown.has(variable));
}

interface Find {
  findTarget?: unknown;
  findOptions?: FindOptions | undefined;
}

/** The find as it would have been recorded had the variables had their present values. */
export function withPresentValues<Wanted extends Find>(
  find: Wanted,
  presentValue: (variable: string) => string | undefined,
  toPlainWords: Form,
): Wanted {
  const { findOptions = {}, ...sought } = find;
  const { shownValues, ...others } = findOptions;
  if (!shownValues) return find;
  const present = new Map(shownValues.map(({ variable }) => [variable, presentValue(variable)]));
  const rewritten = rewriteValues(
    sought,
    shownValues,
    ({ variable, value }, form) => form(present.get(variable) || value),
    toPlainWords,
  );
  return { ...rewritten, findOptions: others } as Wanted;
}

/** What a step is told to do, with each find in it changed. */
export function mapFinds<Told>(told: Told, change: (find: Find) => Find): Told;
export function mapFinds(told: unknown, change: (find: Find) => Find): unknown {
  if (Array.isArray(told)) return told.map(each => mapFinds(each, change));
  if (typeof told !== 'object' || told === null || Object.getPrototypeOf(told) !== Object.prototype) {
    return told;
  }
  if ('findTarget' in told) return change(told);
  return Object.fromEntries(Object.entries(told).map(([name, each]) => [name, mapFinds(each, change)]));
}

/** The element as people know it: by the names of the variables whose values it shows. */
export const withVariableNames = <Descriptor>(
  descriptor: Descriptor,
  { shownValues = [] }: FindOptions = {},
): Descriptor => rewriteValues(descriptor, shownValues, ({ variable }) => variable);

type Form = (text: string) => string;
type Rewrite = (shown: ShownValue, form: Form) => string;

function rewriteValues<Value>(
  recorded: Value,
  values: readonly ShownValue[],
  rewrite: Rewrite,
  toPlainWords?: Form,
): Value {
  if (!values.length) return recorded;
  // Addresses have it encoded, and what an element is compared by may be in small letters.
  const forms: Form[] = [encodeURIComponent, text => text.toLowerCase(), text => text];
  const usual = createRewriter(values, forms, rewrite);
  const inWords = toPlainWords ? createRewriter(values, [...forms, toPlainWords], rewrite) : usual;
  return rewriteTexts(recorded, usual, inWords) as Value;
}

/** Where two forms are written alike, the last one counts. */
function createRewriter(values: readonly ShownValue[], forms: readonly Form[], rewrite: Rewrite): Form {
  const written = new Map<string, () => string>();
  for (const shown of values) {
    for (const form of forms) written.set(form(shown.value), () => rewrite(shown, form));
  }
  const longestFirst = [...written.keys()].filter(isTelling).sort((a, b) => b.length - a.length);
  if (!longestFirst.length) return text => text;
  const word = String.raw`[\p{Script=Latin}\p{N}]`;
  const anyOfThem = longestFirst.map(text => {
    const [before, after] = [text.at(0)!, text.at(-1)!].map(edge => new RegExp(word, 'u').test(edge));
    return `${before ? `(?<!${word})` : ''}${text.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&')}${after ? `(?!${word})` : ''}`;
  });
  const pattern = new RegExp(anyOfThem.join('|'), 'gu');
  return text => text.replace(pattern, found => written.get(found)!());
}

function rewriteTexts(value: unknown, usual: Form, inWords: Form): unknown {
  if (typeof value === 'string') return usual(value);
  if (Array.isArray(value)) return value.map(each => rewriteTexts(each, usual, inWords));
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([key, each]) => [
      key,
      codes.includes(key) ? each : rewriteTexts(each, inPlainWords.includes(key) ? inWords : usual, inWords),
    ]),
  );
}
