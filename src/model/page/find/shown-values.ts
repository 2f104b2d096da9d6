import type { FindOptions, ShownValue } from './types.ts';

/** Shorter values stand everywhere by chance. */
const shortestTelling = 3;
/** What these selectors hold says where an element is or which record it has, not what it says. */
const codes: readonly string[] = [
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

/** Those of the values that are to be read in what was recorded of an element. */
export function findShownValues(recorded: unknown, candidates: readonly ShownValue[]): ShownValue[] {
  const shown = new Set<string>();
  const telling = candidates.filter(({ value }) => value.trim().length >= shortestTelling);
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
): Wanted {
  const { findOptions = {}, ...sought } = find;
  const { shownValues, ...others } = findOptions;
  if (!shownValues) return find;
  const present = new Map(shownValues.map(({ variable }) => [variable, presentValue(variable)]));
  const rewritten = rewriteValues(sought, shownValues, ({ variable, value }, form) =>
    form(present.get(variable) || value),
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

function rewriteValues<Value>(recorded: Value, values: readonly ShownValue[], rewrite: Rewrite): Value {
  if (!values.length) return recorded;
  const written = new Map<string, (shown: Rewrite) => string>();
  for (const shown of values) {
    // Addresses have it encoded, and what an element is compared by may be in small letters.
    const forms: Form[] = [encodeURIComponent, text => text.toLowerCase(), text => text];
    for (const form of forms) written.set(form(shown.value), how => how(shown, form));
  }
  const longestFirst = [...written.keys()].sort((a, b) => b.length - a.length);
  const word = String.raw`[\p{Script=Latin}\p{N}]`;
  const anyOfThem = longestFirst.map(text => {
    const [before, after] = [text.at(0)!, text.at(-1)!].map(edge => new RegExp(word, 'u').test(edge));
    return `${before ? `(?<!${word})` : ''}${text.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&')}${after ? `(?!${word})` : ''}`;
  });
  const pattern = new RegExp(anyOfThem.join('|'), 'gu');
  return rewriteTexts(recorded, text =>
    text.replace(pattern, found => written.get(found)!(rewrite)),
  ) as Value;
}

function rewriteTexts(value: unknown, rewrite: (text: string) => string): unknown {
  if (typeof value === 'string') return rewrite(value);
  if (Array.isArray(value)) return value.map(each => rewriteTexts(each, rewrite));
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([key, each]) => [
      key,
      codes.includes(key) ? each : rewriteTexts(each, rewrite),
    ]),
  );
}
