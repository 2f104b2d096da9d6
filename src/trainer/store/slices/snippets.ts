import type { Snippet } from '../../../api/models/index.ts';
import type { Slice } from '../slice.ts';

export interface SnippetsState {
  isLoading: boolean;
  latestByInvariantId: Record<string, Snippet>;
  /** Every version seen, by id. */
  snippets: Record<string, Snippet>;
  currentSnippet?: Snippet;
  currentParameterOverrides?: any[];
  codeRunning: boolean;
  testOutput?: { value?: unknown; [field: string]: unknown };
  snippetEditorOpen: boolean;
}

export const REQUEST_SNIPPETS_BY_WORKSPACE = 'REQUEST_SNIPPETS_BY_WORKSPACE';
export const RECEIVE_SNIPPETS_BY_WORKSPACE = 'RECEIVE_SNIPPETS_BY_WORKSPACE';

export const snippets: Slice<SnippetsState> = {
  initial: () => ({
    isLoading: false,
    latestByInvariantId: {},
    snippets: {},
    codeRunning: false,
    snippetEditorOpen: false,
  }),
  cases: {},
};
