import { isNestableElement } from '../text/template-patterns.ts';

/** A map whose keys may be dotted: "user.total" is the member "total" of the map under "user". */
export type NamespaceMap<Entry = any> = Record<string, Entry>;

export function namespace<Entry = any>(initial: object = {}): NamespaceMap<Entry> {
  return createDottedNamedMap<Entry>(initial);
}

export function createDottedNamedMap<Entry = any>(target: object = {}): NamespaceMap<Entry> {
  return new Proxy(target as Members, dottedNames) as NamespaceMap<Entry>;
}

type Members = Record<string, unknown>;

const dottedNames: ProxyHandler<Members> = {
  get: (target, key) => (typeof key === 'string' ? find(target, key)?.value : Reflect.get(target, key)),
  has: (target, key) => (typeof key === 'string' ? !!find(target, key) : Reflect.has(target, key)),
  getOwnPropertyDescriptor: (target, key) =>
    typeof key === 'string' ? find(target, key) : Reflect.getOwnPropertyDescriptor(target, key),
  set: (target, key, value) => write(target, key, ownMember(value)),
  defineProperty: write,
  deleteProperty: (target, key) => {
    if (typeof key === 'string') remove(target, key);
    else Reflect.deleteProperty(target, key);
    return true;
  },
};

function ownMember(value: unknown): PropertyDescriptor {
  return { value, writable: true, enumerable: true, configurable: true };
}

function split(key: string): [head: string, tail: string] {
  const dot = key.indexOf('.');
  return dot < 0 ? [key, ''] : [key.slice(0, dot), key.slice(dot + 1)];
}

/** Own members only: "constructor" and "__proto__" are ordinary names here. */
function find(members: Members, key: string): PropertyDescriptor | undefined {
  const [head, tail] = split(key);
  const own = Object.getOwnPropertyDescriptor(members, head);
  if (!tail || !own) return own;
  // A copy that went through JSON has plain records inside, which may hold the rest as one key or nested.
  return isNamespace(own.value)
    ? (Object.getOwnPropertyDescriptor(own.value, tail) ?? find(own.value, tail))
    : undefined;
}

function write(members: Members, key: string | symbol, member: PropertyDescriptor): boolean {
  const [head, tail] = typeof key === 'string' ? split(key) : [key, ''];
  if (!tail) return Reflect.defineProperty(members, head, member);
  if (!Object.hasOwn(members, head)) Reflect.defineProperty(members, head, ownMember(createDottedNamedMap()));
  return Reflect.defineProperty(members[head as string] as object, tail, member);
}

function remove(members: Members, key: string): void {
  const [head, tail] = split(key);
  const inner = Object.getOwnPropertyDescriptor(members, head)?.value;
  if (!tail) delete members[head];
  else if (isNamespace(inner)) {
    if (Object.getOwnPropertyDescriptor(inner, tail)) delete inner[tail];
    else remove(inner, tail);
  }
}

function isNamespace(value: unknown): value is Members {
  return isNestableElement(value) && !Array.isArray(value) && !isVariableRecord(value);
}

/** Names lead to variables and never into one: "order.name" is the name inside the value of "order". */
function isVariableRecord(value: object): boolean {
  const { name, humanizedName, variableType } = value as Record<string, unknown>;
  return typeof name === 'string' && (typeof humanizedName === 'string' || typeof variableType === 'string');
}
