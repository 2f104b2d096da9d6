import { expect, test, vi } from 'vitest';
import { DocumentStore } from './document-store.ts';

const twoSteps = () => ({
  flows: { 'a.b': { steps: [{ name: 'one' }, { name: 'two' }] } },
  test: { id: 't' },
});

test('only who listens to what changes hears of it', () => {
  const store = new DocumentStore(twoSteps());
  const heard = vi.fn<(what: string) => void>();
  const steps = ['flows', 'a.b', 'steps'];
  for (const path of [[], ['test'], [...steps, 0, 'name'], [...steps, 1], [...steps, 1, 'url', 'raw']]) {
    store.listen(path, () => heard(path.join('/')));
  }
  const hears = (change: () => void) => {
    heard.mockClear();
    change();
    return heard.mock.calls.flat();
  };
  expect(hears(() => store.write([...steps, 1, 'url', 'raw'], '/x'))).toEqual([
    '',
    'flows/a.b/steps/1',
    'flows/a.b/steps/1/url/raw',
  ]);
  expect(hears(() => store.write([...steps, 1, 'url', 'raw'], '/x'))).toEqual([]);

  // A copy with one difference, as the operations on flows give it.
  const next = structuredClone(store.document);
  next.flows['a.b'].steps[0]!.name = 'uno';
  const { test: kept } = store.document;
  expect(hears(() => store.replace(next))).toEqual(['', 'flows/a.b/steps/0/name']);
  expect(store.document.test).toBe(kept);
  expect(store.document).toEqual(next);
  expect(hears(() => store.replace(structuredClone(next)))).toEqual([]);
});

test('a write leaves the earlier document as it was, makes what is missing and takes fields away', () => {
  const store = new DocumentStore<Record<string, any>>({ rows: [1] });
  const before = store.document;
  store.write(['a', 0, 'b'], 1);
  store.write(['rows', 1], 2);
  store.write(['a', 0, 'c'], undefined);
  expect(store.document).toEqual({ rows: [1, 2], a: [{ b: 1 }] });
  store.write(['a'], undefined);
  expect(Object.keys(store.document)).toEqual(['rows']);
  expect(before).toEqual({ rows: [1] });
});
