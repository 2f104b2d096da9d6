import { replaceVariables } from '../text/variable-references.ts';
import { flattenVariables } from './records.ts';

/** From the names that people see to those that are stored: "{{@app.url}}" to "{{@web.defaults.url}}". */
export function canonicalizeVariablePattern(variables: unknown, text: string): string {
  return canonicalizeVariablePatternsInObject(variables, text);
}

/** From the names that are stored to those that people see. */
export function humanizeVariablePattern(variables: unknown, text: string): string {
  return humanizeVariablePatternsInObject(variables, text);
}

/** The same for every text inside a value; the result is a copy. */
export function canonicalizeVariablePatternsInObject<T>(variables: unknown, value: T): T {
  return rewriteTexts(value, renaming(variables, 'humanizedName', 'name'));
}

export function humanizeVariablePatternsInObject<T>(variables: unknown, value: T): T {
  return createPatternHumanizer(variables)(value);
}

/** The same for many values: the names are looked through once. */
export function createPatternHumanizer(variables: unknown): <T>(value: T) => T {
  const toShown = renaming(variables, 'name', 'humanizedName');
  const toStored = renaming(variables, 'humanizedName', 'name');
  const rename = (name: string): string => {
    const shown = toShown(name);
    // The "url" inside a variable "app" would read as the address of the app, and be saved as it.
    return toStored(shown) === name ? shown : name;
  };
  return value => rewriteTexts(value, rename);
}

/** The stored name, with its path, for a name as people see it; unknown names stay. */
export function canonicalizeVariableName(variables: unknown, name: string): string {
  return renaming(variables, 'humanizedName', 'name')(name);
}

type NameKind = 'name' | 'humanizedName';

function renaming(variables: unknown, from: NameKind, to: NameKind): (name: string) => string {
  let renamed: Map<string, string> | undefined;
  return name => {
    renamed ??= new Map(
      Object.values(flattenVariables(variables)).flatMap(variable => [
        [variable[from], variable[to]],
        // A name that is already as wanted stays, even where its beginning is another variable's name.
        [variable[to], variable[to]],
      ]),
    );
    // The longest name wins: "app.url" is a variable of its own, not a member of "app".
    for (let end = name.length; end > 0; end = nameEndBefore(name, end)) {
      const other = renamed.get(name.slice(0, end));
      if (other) return other + name.slice(end);
    }
    return name;
  };
}

function nameEndBefore(name: string, end: number): number {
  return Math.max(name.lastIndexOf('.', end - 1), name.lastIndexOf('[', end - 1));
}

/** What was read of an element is text of its page or app, whatever it looks like; nobody writes both of these. */
const isOfElement = (value: object): boolean =>
  'xpath' in value && ['tag_name', 'tagName', 'rect'].some(key => key in value);

const keepText = (text: string): string => text;

const rewriteTexts = <T>(value: T, rename: (name: string) => string): T =>
  mapTemplates(value, text => replaceVariables(text, (_, name) => `@${rename(name)}`));

/** A copy in which every text that may hold template expressions is another one. */
export function mapTemplates<T>(value: T, change: (text: string) => string): T;
export function mapTemplates(value: unknown, change: (text: string) => string): unknown {
  if (typeof value === 'string') return change(value);
  if (Array.isArray(value)) return value.map(element => mapTemplates(element, change));
  if (typeof value !== 'object' || value === null) return value;
  const copy = Object.create(Object.getPrototypeOf(value));
  const changeInside = isOfElement(value) ? keepText : change;
  for (const [name, member] of Object.entries(value)) {
    Object.defineProperty(copy, name, {
      value: mapTemplates(member, changeInside),
      writable: true,
      enumerable: true,
      configurable: true,
    });
  }
  return copy;
}
