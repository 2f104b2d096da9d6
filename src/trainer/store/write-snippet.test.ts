/*
 * Plays two people who write the same snippet to a local service, and follows which of their
 * versions is refused, accepted or recognized as already stored.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startLocalService } from '../../../test/local-service.ts';
import type { Snippet } from '../../api/models/index.ts';
import { SnippetConflict, writeSnippet } from './write-snippet.ts';

let service: Awaited<ReturnType<typeof startLocalService>>;
beforeAll(async () => {
  service = await startLocalService();
});
afterAll(() => service.close());

test('what others have made of a snippet is replaced only by who saves once more', async () => {
  const { api } = service;
  const made = await writeSnippet(api, {
    workspace_id: 'sample-workspace',
    organization_id: 'sample-workspace',
    snippet_type: 'javascript',
    reusable: true,
    name: 'Total',
  } as Snippet);
  // Moves the service on to a newer version, which leaves the one in "made" outdated.
  const theirs = await writeSnippet(api, { ...made, name: 'Theirs' });
  await expect(writeSnippet(api, { ...made, name: 'Mine' })).rejects.toThrow(SnippetConflict);
  expect(await api.snippets.getSnippet(made.invariant_id!)).toMatchObject({ name: 'Theirs' });
  // The refusal above has noted this version as outdated, so the same write now goes out without a
  // version condition.
  expect(await writeSnippet(api, { ...made, name: 'Mine' })).toMatchObject({ name: 'Mine' });
  // The successful write cleared that note, so this older version is refused in its turn.
  await expect(writeSnippet(api, theirs)).rejects.toThrow(SnippetConflict);
  // Its answer was lost the first time.
  expect(await writeSnippet(api, { ...made, name: 'Mine' })).toMatchObject({ name: 'Mine' });
});
