/*
 * Checks the branch, selection and snippet slices through a real store rather than by calling
 * reducers directly. Each test sends actions through the dispatch helper and looks at the state
 * that it returns. The store is shared by the helper and the tests, so it is replaced before each
 * of them.
 */
import { beforeEach, expect, test } from 'vitest';
import type { StoreAction } from './action.ts';
import { createTrainerStore } from './create-store.ts';
import { receiveBranches } from './slices/branches.ts';
import {
  activateSelection,
  completeSelection,
  setCookieOptions,
  setSelectionTargetType,
} from './slices/selections.ts';
import { getLatestSnippet, receiveNewSnippet, SnippetActionTypes } from './slices/snippets.ts';
import type { TrainerStore } from './store.ts';

let store: TrainerStore;
// Later dispatches within one test build on the earlier ones, but nothing carries over to the next
// test.
beforeEach(() => {
  store = createTrainerStore();
});
const dispatch = (...actions: StoreAction[]) => {
  for (const action of actions) store.dispatch(action);
  return store.getState();
};

test('master comes first among the branches, a new one right after it', () => {
  const newBranch = { name: 'new' };
  const listed = receiveBranches([{ name: 'a' }, { name: 'b' }]);
  const { branches } = dispatch(listed, { type: 'SAVE_NEW_BRANCH_AND_SWITCH', newBranch });
  // The listing held a and b without master, so the slice itself has to put master in front, and
  // the new branch goes between master and a.
  expect(branches.branches.map(({ name }) => name)).toEqual(['master', 'new', 'a', 'b']);
  expect(branches.currentBranch).toEqual(newBranch);
});

test('after a selection the form can still offer the cookies and knows what it asked for', () => {
  const cookies = [{ name: 'session' }];
  const picking = [setSelectionTargetType('element'), activateSelection('browser', 'assert')];
  const { selections } = dispatch(...picking, setCookieOptions(cookies));
  expect(selections).toMatchObject({ phase: 'choose_cookie', displayingOverlay: false });
  // Completing resets the phase and the target, while the target type and the cookies survive.
  expect(dispatch(completeSelection()).selections).toEqual({
    phase: 'selecting',
    displayingOverlay: false,
    target: {},
    targetType: 'element',
    cookies,
  });
});

test('the highest version of a snippet counts, in whichever order versions come', () => {
  const version = (id: string, number: number) =>
    receiveNewSnippet({ id, invariant_id: 's', workspace_id: 'w', version: number } as never, {});
  // The lower version arrives last and must not replace the higher one.
  const { snippets } = dispatch(version('two', 2), version('one', 1));
  expect(getLatestSnippet(snippets, 's')?.id).toBe('two');
  // A snippet is also found by its own id, even when it is not the latest.
  expect(getLatestSnippet(snippets, 'one')?.id).toBe('one');
  // On a tie the later arrival wins: again has version 2 just like two.
  expect(dispatch(version('again', 2)).snippets.latestByInvariantId.s?.id).toBe('again');
});

test('an editor without a snippet has no overrides, one with a snippet has a list', () => {
  const load = (snippet?: object) => dispatch({ type: SnippetActionTypes.SNIPPET_EDITOR_LOAD, snippet });
  expect(load({ body: '' }).snippets.currentParameterOverrides).toEqual([]);
  expect(load().snippets.currentParameterOverrides).toBeUndefined();
});
