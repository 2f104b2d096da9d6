import { isNestableElement } from '../text/template-patterns.ts';
import { addUserNamespace, removeUserNamespace, USER_NAMESPACE } from './user-namespace.ts';
import { fieldsOf } from './value-functions.ts';

// biome-ignore lint/suspicious/noExplicitAny: the caller knows what its variable holds
type Reading = any;
type AnyMap<Entry> = { readonly [name: string]: Entry } | null | undefined;

/**
 * The value of a variable name, or of a path into a variable's value. The name is split at its first "." or
 * "[" only, which suits maps of "user." names and namespace maps. A path into a text or number is ignored.
 */
export function resolveVariableValue<Entry, Value = Reading>(
  name: string,
  map: AnyMap<Entry>,
  getter: (record: Entry | undefined) => Value = ownValue,
): Value {
  let record = lookUp(name, map);
  let path: string | undefined;
  if (record === undefined) {
    const bare = removeUserNamespace(name);
    const end = bare.search(/[.[]/);
    if (end >= 0) {
      record = lookUp(bare.slice(0, end), map);
      if (record !== undefined) path = bare.slice(bare[end] === '.' ? end + 1 : end);
    }
  }
  const value = getter(record);
  return path !== undefined && isNestableElement(value) ? (walkPath(path, value) as Value) : value;
}

/**
 * The value at a path that begins with a whole key of the map, dotted keys included. A path into a text or
 * number gives nothing.
 */
export function resolveVariable<Entry, Value = Reading>(
  path: string,
  map: AnyMap<Entry>,
  getter: (record: Entry) => Value,
): Value | undefined {
  let fullPath = path;
  let name = extractVariableNameFromPath(fullPath, map);
  if (name === undefined) {
    fullPath = USER_NAMESPACE + path;
    name = extractVariableNameFromPath(fullPath, map);
  }
  if (name === undefined) return undefined;
  const value = getter(map![name]!);
  const rest = fullPath.slice(name.length);
  if (rest.endsWith('.') || rest.startsWith('..')) return undefined;
  const inner = rest.replace(/^\./, '');
  if (!inner) return value;
  return isNestableElement(value) ? (walkPath(inner, value) as Value) : undefined;
}

/** The first key of the map that the path begins with as a whole name. */
function extractVariableNameFromPath(path: string, map: AnyMap<unknown>): string | undefined {
  return Object.keys(map ?? {}).find(
    key => path.startsWith(key) && [undefined, '.', '['].includes(path[key.length]),
  );
}

/** "items[0].id" or "rows[2]['first.name']" through records and lists; nothing where a member is missing. */
export const walkPath = (path: string, value: unknown): unknown => memberAt(namesInPath(path), value);

export const namesInPath = (path: string): string[] =>
  Array.from(path.matchAll(/\[(["'])(.*?)\1\]|[^.[\]'"]+/g), ([plain, , quoted]) => quoted ?? plain);

/** Threads take its text along: it uses nothing from outside of it. */
export function memberAt(names: readonly string[], value: unknown): unknown {
  let current = value;
  for (const name of names) {
    if (typeof current !== 'object' || current === null || !Object.hasOwn(current, name)) return undefined;
    current = (current as Record<string, unknown>)[name];
  }
  return current;
}

function lookUp<Entry>(name: string, map: AnyMap<Entry>): Entry | undefined {
  for (const key of [name, addUserNamespace(name)]) {
    if (map && Object.hasOwn(map, key)) return map[key];
  }
  return undefined;
}

function ownValue(record: unknown): Reading {
  return fieldsOf(record).value;
}
