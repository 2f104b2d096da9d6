/*
 * Exercises variable lookup from the map to the value: names and paths are resolved against flat
 * and nested maps, dotted keys are written, read and deleted, and namespaces are flattened. The
 * last test covers which names and values are accepted at all.
 */
import { expect, test } from 'vitest';
import { isVariableDataType } from './kinds.ts';
import { namespace } from './namespace-map.ts';
import { flattenVariables } from './records.ts';
import { resolveVariable, resolveVariableValue } from './resolve.ts';
import { sanitizeUserVariableName } from './user-namespace.ts';

const variable = (name: string, value: unknown) => ({ name: `user.${name}`, humanizedName: name, value });
/**
 * The value has a "name" of its own, so a lookup that stopped at the record would give
 * "user.order" instead of "inner".
 */
const order = variable('order', { name: 'inner', items: [{ id: 7 }], "id's": 1 });

test.each([
  ['a flat map', { 'user.order': order, 'user.total': { value: 5 } }],
  ['a namespace map', namespace({ user: { order, total: { value: 5 } } })],
])('names and paths resolve in %s', (_, map) => {
  expect(resolveVariableValue('total', map)).toBe(5);
  expect(resolveVariableValue('user.total', map)).toBe(5);
  // The path "length" leads into a number, so it is ignored and 5 itself comes back.
  expect(resolveVariableValue('total.length', map)).toBe(5);
  expect(resolveVariableValue('user.order.items[0].id', map)).toBe(7);
  // Not the name of the variable's record.
  expect(resolveVariableValue('order.name', map)).toBe('inner');
  expect(resolveVariableValue('order.humanizedName', map)).toBeUndefined();
  // Lookups and path steps accept own members only; otherwise "order.items.map" would give the
  // array's method.
  for (const inherited of ['constructor', '__proto__', 'order.constructor', 'order.items.map']) {
    expect(resolveVariableValue(inherited, map)).toBeUndefined();
  }
});

test('a whole name comes before a path, and the getter also learns of nothing', () => {
  const map = { 'a.b': { value: 1 }, a: { value: { b: 2, c: 3 } } };
  expect(resolveVariableValue('a.b', map)).toBe(1);
  expect(resolveVariableValue('a.c', map)).toBe(3);
  // The getter runs even when no record is found, which lets the caller supply a fallback.
  expect(resolveVariableValue('x', map, record => record ?? 'nothing')).toBe('nothing');
  expect(resolveVariableValue('x', undefined)).toBeUndefined();
});

test('a path that begins with a whole key', () => {
  const map = { 'web.defaults.url': { value: 'u' }, 'user.total': { value: { x: 1, 0: 'first' } } };
  const resolve = (path: string) => resolveVariable(path, map, record => record.value);
  // "total.x" begins with no key, so it is tried again as "user.total.x"; "[0]" reads the record's
  // key "0".
  expect(['total.x', 'total[0]', 'web.defaults.url'].map(resolve)).toEqual([1, 'first', 'u']);
  // In order: a trailing dot, a doubled dot, a path into the text "u", and a mere part of a key.
  expect(['total.', 'total..x', 'web.defaults.url.x', 'tot'].map(resolve)).toEqual(Array(4).fill(undefined));
});

test('a namespace map nests dotted names and survives JSON', () => {
  const map = namespace();
  map['web.defaults.url'] = order;
  // With nothing after the dot, the value lands on "a" itself.
  map['a.'] = 1;
  map['user.__proto__'] = 2;
  expect(Object.keys(map)).toEqual(['web', 'a', 'user']);
  expect('web.defaults' in map && Object.hasOwn(map, 'web.defaults.url') && !('web.other' in map)).toBe(true);
  expect(map['user.__proto__']).toBe(2);

  // After JSON the inner maps are plain records, yet dotted reads, writes and deletes must still
  // reach through them.
  const copy = namespace(JSON.parse(JSON.stringify(map)));
  expect(copy['web.defaults.url']).toEqual(order);
  copy['web.defaults.url'] = 'new';
  expect(copy).toMatchObject({ web: { defaults: { url: 'new' } } });
  delete copy['web.defaults.url'];
  // Deleting a missing name has to succeed quietly, since a refused delete throws in module code.
  delete copy['web.nothing.here'];
  expect(copy).toMatchObject({ web: { defaults: {} } });
});

test('nested namespaces flatten to dotted names', () => {
  const empty: string[] = [];
  const flat = flattenVariables({ user: { order }, web: { defaults: {}, order } }, path => empty.push(path));
  // Keys come from the place in the tree, not from the record, so the same order also appears as
  // "web.order".
  expect(flat).toEqual({ 'user.order': order, 'web.order': order });
  expect(empty).toEqual(['web.defaults']);
  expect(flattenVariables(order)).toEqual({ 'user.order': order });
  expect(flattenVariables(undefined)).toEqual({});
});

test('what may be a user variable, and what a variable may hold', () => {
  expect(['total', 'user.total'].map(sanitizeUserVariableName)).toEqual(['user.total', 'user.total']);
  for (const name of ['user.user', 'web', '2total', 'user.a.b', '', undefined]) {
    expect(sanitizeUserVariableName(name)).toBeUndefined();
  }
  expect([{ list: [1, 'a', null, { b: true }] }, [], {}, undefined, 5n].every(isVariableDataType)).toBe(true);
  // A Date is refused as a class instance, and a function is found even inside a list.
  expect([{ '': 1 }, new Date(), [() => 1], Symbol('x')].some(isVariableDataType)).toBe(false);
});
