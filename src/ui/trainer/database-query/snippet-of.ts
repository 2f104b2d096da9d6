/*
 * Finds the query behind a step's descriptor, either inside the descriptor itself or among the
 * snippets of the store.
 */
import { isReusableSnippetDescriptor } from '../../../model/page/index.ts';
import type { Snippet } from '../../../model/steps/index.ts';
import { getLatestSnippet, type SnippetsState } from '../../../trainer/store/slices/snippets.ts';
import type { QueryDescriptor } from './query-values.ts';

/** The query that a step refers to. */
export function snippetOf(
  descriptor: QueryDescriptor | undefined,
  snippets: SnippetsState,
): Snippet | undefined {
  if (!isReusableSnippetDescriptor(descriptor)) return descriptor?.inlineSnippet ?? undefined;
  const { snippetId, snippetInvariantId } = descriptor;
  // The very snippet that the step names wins; the latest one with the same invariant identifier
  // stands in if the store lacks it.
  return (snippets.snippets[snippetId] ?? getLatestSnippet(snippets, snippetInvariantId)) as
    | Snippet
    | undefined;
}
