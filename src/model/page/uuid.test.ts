import { expect, test } from 'vitest';
import { idsAreSeeded, uuidV4, withIdSource } from './uuid.ts';

test('identifiers follow from a seed while one is given, and are random otherwise', () => {
  const draw = (seed: string) => withIdSource(seed, () => [uuidV4(), uuidV4()]);
  expect(draw('a')).toEqual(draw('a'));
  expect(new Set([...draw('a'), ...draw('b'), uuidV4(), uuidV4()]).size).toBe(6);
  expect(draw('a')[0]).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);

  expect(() =>
    withIdSource('a', () => {
      throw new Error('in between');
    }),
  ).toThrow('in between');
  expect(idsAreSeeded()).toBe(false);
});
