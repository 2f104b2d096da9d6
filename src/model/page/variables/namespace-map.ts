import { isNamespace } from './records.ts';

/** A map whose keys may be dotted: "user.total" is the member "total" of the map under "user". */
// biome-ignore lint/suspicious/noExplicitAny: a map whose values nobody has named holds anything
export type NamespaceMap<Entry = any> = Record<string, Entry>;

export function namespace<Entry = NamespaceMap[string]>(initial: object = {}): NamespaceMap<Entry> {
  return createDottedNamedMap<Entry>(initial);
}

export function createDottedNamedMap<Entry = NamespaceMap[string]>(target: object = {}): NamespaceMap<Entry> {
  return new Proxy(target as Members, dottedNames) as NamespaceMap<Entry>;
}

type Members = Record<string, unknown>;

const dottedNames: ProxyHandler<Members> = {
  get: (target, key) => (typeof key === 'string' ? find(target, key)?.value : Reflect.get(target, key)),
  has: (target, key) => (typeof key === 'string' ? !!find(target, key) : Reflect.has(target, key)),
  getOwnPropertyDescriptor: (target, key) =>
    typeof key === 'string' ? find(target, key) : Reflect.getOwnPropertyDescriptor(target, key),
  set: (target, key, value) => write(target, key, asMember(value)),
  defineProperty: write,
  deleteProperty: (target, key) => {
    if (typeof key === 'string') remove(target, key);
    else Reflect.deleteProperty(target, key);
    return true;
  },
};

function asMember(value: unknown): PropertyDescriptor {
  return { value, writable: true, enumerable: true, configurable: true };
}

function split(key: string): [head: string, tail: string] {
  const dot = key.indexOf('.');
  return dot < 0 ? [key, ''] : [key.slice(0, dot), key.slice(dot + 1)];
}

/** Own members only, since "constructor" and "__proto__" are ordinary names here. */
function own(members: Members, key: string): PropertyDescriptor | undefined {
  return Object.getOwnPropertyDescriptor(members, key);
}

/**
 * A map that went through JSON has plain records inside. They are read like the maps that they were, and may
 * also hold a dotted name as one key.
 */
function find(members: Members, key: string): PropertyDescriptor | undefined {
  const [head, tail] = split(key);
  if (!tail) return own(members, head);
  const inner = own(members, head)?.value;
  return own(members, key) ?? (isNamespace(inner) ? find(inner, tail) : undefined);
}

function write(members: Members, key: string | symbol, member: PropertyDescriptor): boolean {
  const [head, tail] = typeof key === 'string' ? split(key) : [key, ''];
  if (!tail) return Reflect.defineProperty(members, head, member);
  if (!Object.hasOwn(members, head)) Reflect.defineProperty(members, head, asMember(createDottedNamedMap()));
  const inner = members[head as string] as Members;
  return isNamespace(own(inner, split(tail)[0])?.value)
    ? write(inner, tail, member)
    : Reflect.defineProperty(inner, tail, member);
}

function remove(members: Members, key: string): void {
  const [head, tail] = split(key);
  const inner = own(members, head)?.value;
  if (!tail) delete members[head];
  else if (own(members, key)) delete members[key];
  else if (isNamespace(inner)) remove(inner, tail);
}
