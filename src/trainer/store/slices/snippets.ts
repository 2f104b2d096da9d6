import type { Snippet } from '../../../api/models/index.ts';
import { ownMember, RollbarUtil, type SnippetParameterOverride } from '../../../model/page/index.ts';
import {
  type ActionOf,
  type ActionWith,
  INITIALIZE_TRAINING_SESSION,
  RESET_TRAINING_STATE,
  type StoreAction,
} from '../action.ts';
import type { Slice } from '../slice.ts';

/** How the code in the editor ran last. */
interface SnippetRun {
  /** Of the code, the parameters and the variables that it ran with. */
  executionHash?: string;
  success?: boolean;
  value?: unknown;
  message?: string;
  [field: string]: unknown;
}

export interface SnippetsState {
  isLoading: boolean;
  latestByInvariantId: Record<string, Snippet>;
  /** Every version seen, by id. */
  snippets: Record<string, Snippet>;
  currentSnippet?: Snippet | undefined;
  currentParameterOverrides?: SnippetParameterOverride[] | undefined;
  codeRunning: boolean;
  testOutput?: SnippetRun;
  snippetEditorOpen: boolean;
}

export enum SnippetActionTypes {
  REQUEST_SNIPPETS_BY_WORKSPACE = 'REQUEST_SNIPPETS_BY_WORKSPACE',
  RECEIVE_SNIPPETS_BY_WORKSPACE = 'RECEIVE_SNIPPETS_BY_WORKSPACE',
  RECEIVE_NEW_SNIPPET = 'RECEIVE_NEW_SNIPPET',
  SNIPPET_EDITOR_OPEN = 'SNIPPET_EDITOR_OPEN',
  SNIPPET_EDITOR_CLOSE = 'SNIPPET_EDITOR_CLOSE',
  SNIPPET_EDITOR_LOAD = 'SNIPPET_EDITOR_LOAD',
  SNIPPET_EDITOR_RUN = 'SNIPPET_EDITOR_RUN',
  SNIPPET_EDITOR_RUN_SUCCESS = 'SNIPPET_EDITOR_RUN_SUCCESS',
  SNIPPET_EDITOR_RUN_ERROR = 'SNIPPET_EDITOR_RUN_ERROR',
  SNIPPET_EDITOR_RUN_RESET = 'SNIPPET_EDITOR_RUN_RESET',
}
const Type = SnippetActionTypes;

export const requestSnippetsByWorkspace = (): StoreAction => ({ type: Type.REQUEST_SNIPPETS_BY_WORKSPACE });
export const receiveSnippetsByWorkspace = (snippets: Snippet[]) => ({
  type: Type.RECEIVE_SNIPPETS_BY_WORKSPACE,
  snippets,
});
/** The steps that use the snippet are bound to the new version, for which they need the variables. */
export const receiveNewSnippet = (snippet: Snippet, variables: object) => ({
  type: Type.RECEIVE_NEW_SNIPPET,
  snippet,
  variables,
});
export const setSnippetEditorOpen = (isOpen: boolean): StoreAction => ({
  type: isOpen ? Type.SNIPPET_EDITOR_OPEN : Type.SNIPPET_EDITOR_CLOSE,
});
export const startSnippetRun = (): StoreAction => ({ type: Type.SNIPPET_EDITOR_RUN });
export const setSnippetRunSuccess = (testOutput: SnippetRun) => ({
  type: Type.SNIPPET_EDITOR_RUN_SUCCESS,
  testOutput,
});
export const setSnippetRunError = (testOutput: SnippetRun): StoreAction => ({
  type: Type.SNIPPET_EDITOR_RUN_ERROR,
  testOutput,
});
export const resetSnippetRun = (): StoreAction => ({ type: Type.SNIPPET_EDITOR_RUN_RESET });

/** By the id of a version, or by the invariant id of all versions. */
export const getLatestSnippet = (
  { snippets, latestByInvariantId }: SnippetsState,
  key: string,
): Snippet | undefined => ownMember(snippets, key) ?? ownMember(latestByInvariantId, key);

function storeSnippet(state: SnippetsState, snippet: Snippet): SnippetsState {
  const { id, invariant_id, version, workspace_id } = snippet;
  if (!id || !invariant_id || !workspace_id || version == null) {
    RollbarUtil.error(
      'Received reusable snippet without id, invariant_id, version, or workspace_id',
      undefined,
      {
        id,
        invariant_id,
        version,
        workspace_id,
      },
    );
    return state;
  }
  const known = ownMember(state.latestByInvariantId, invariant_id);
  const isLatest = known?.version == null || version >= known.version;
  return {
    ...state,
    snippets: { ...state.snippets, [id]: snippet },
    ...(isLatest && { latestByInvariantId: { ...state.latestByInvariantId, [invariant_id]: snippet } }),
  };
}

const initial = (): SnippetsState => ({
  isLoading: false,
  latestByInvariantId: {},
  snippets: {},
  codeRunning: false,
  snippetEditorOpen: false,
});

const withoutRun = ({ testOutput: _, ...state }: SnippetsState): SnippetsState => ({
  ...state,
  codeRunning: false,
});

const runEnded = (
  state: SnippetsState,
  { testOutput }: ActionOf<typeof setSnippetRunSuccess>,
): SnippetsState => ({
  ...state,
  codeRunning: false,
  testOutput,
});

export const snippets: Slice<SnippetsState> = {
  initial,
  cases: {
    [INITIALIZE_TRAINING_SESSION]: initial,
    [RESET_TRAINING_STATE]: initial,
    [Type.REQUEST_SNIPPETS_BY_WORKSPACE]: state => ({ ...state, isLoading: true }),
    [Type.RECEIVE_SNIPPETS_BY_WORKSPACE]: (state, action: ActionOf<typeof receiveSnippetsByWorkspace>) =>
      action.snippets.reduce(storeSnippet, {
        ...state,
        isLoading: false,
        latestByInvariantId: {},
        snippets: {},
      }),
    [Type.RECEIVE_NEW_SNIPPET]: (state, { snippet }: ActionOf<typeof receiveNewSnippet>) =>
      storeSnippet(state, snippet),
    [Type.SNIPPET_EDITOR_OPEN]: state => ({ ...state, snippetEditorOpen: true }),
    [Type.SNIPPET_EDITOR_CLOSE]: state => ({ ...state, snippetEditorOpen: false }),
    [Type.SNIPPET_EDITOR_LOAD]: (
      state,
      {
        snippet,
        parameterOverrides,
      }: ActionWith<{ snippet?: Snippet; parameterOverrides?: SnippetParameterOverride[] }>,
    ) => ({
      ...state,
      currentSnippet: snippet,
      currentParameterOverrides: snippet ? (parameterOverrides ?? []) : undefined,
    }),
    [Type.SNIPPET_EDITOR_RUN]: state => ({ ...withoutRun(state), codeRunning: true }),
    [Type.SNIPPET_EDITOR_RUN_SUCCESS]: runEnded,
    [Type.SNIPPET_EDITOR_RUN_ERROR]: runEnded,
    [Type.SNIPPET_EDITOR_RUN_RESET]: withoutRun,
  },
};
