/*
 * Gathers the trainer's slices into one table whose keys are those of `RootState`. The table is
 * built in two parts, the slices that the application keeps and the others, and `allSlices` joins
 * them. The mapped types tie each key to a slice of the matching state, so a key that is missing,
 * superfluous or paired with the wrong slice does not compile.
 */
import type { StateWithHistory } from 'redux-undo';
import type { Slices } from './root-reducer.ts';
import type { Slice } from './slice.ts';
import { auth } from './slices/auth.ts';
import { billing } from './slices/billing.ts';
import { branches } from './slices/branches.ts';
import { codeEditor } from './slices/code-editor.ts';
import { databaseConnection } from './slices/database-connection.ts';
import { deployments } from './slices/deployments.ts';
import { downloads } from './slices/downloads.ts';
import { emails } from './slices/emails.ts';
import { findSummaries } from './slices/find-summaries.ts';
import { flows } from './slices/flows.ts';
import { form } from './slices/form.ts';
import { hover } from './slices/hover.ts';
import { main } from './slices/main.ts';
import { mainUI } from './slices/main-ui.ts';
import { organizations } from './slices/organizations.ts';
import { output } from './slices/output.ts';
import { pdfs } from './slices/pdfs.ts';
import { recordingState } from './slices/recording-state.ts';
import { replay } from './slices/replay.ts';
import { selections } from './slices/selections.ts';
import { selectorOverrides } from './slices/selector-overrides.ts';
import { snippets } from './slices/snippets.ts';
import { testGeneration } from './slices/test-generation.ts';
import { training } from './slices/training.ts';
import { trainingContext } from './slices/training-context.ts';
import { uploads } from './slices/uploads.ts';
import { user } from './slices/user.ts';
import { variables } from './slices/variables.ts';
import { walkthrough } from './slices/walkthrough.ts';
import { webAuth } from './slices/web-auth.ts';
import type { RootState } from './state.ts';

/**
 * A state that is kept with its past is wrapped as `{ past, present, future }`. A slice describes
 * only the present, so the wrapper comes off here, and a state without history passes through as
 * it is.
 */
type Present<State> = State extends StateWithHistory<infer Present> ? Present : State;
/**
 * For a key whose state is `StateWithHistory<X>` this is `Slice<X>`, for one with a plain state
 * `Y` it is `Slice<Y>`.
 */
type SliceOf<Key extends keyof RootState> = Slice<Present<RootState[Key]>>;
/**
 * A key named here must have its slice in `applicationSlices` and, through the `Exclude` below, is
 * refused in `trainerSlices`.
 */
type ApplicationKey = 'main' | 'output' | 'webAuth';

/** What the application keeps, session or not. */
const applicationSlices: { [Key in ApplicationKey]: SliceOf<Key> } = { main, output, webAuth };

/** Every other slice of the state. A new one gets its file, its place in `RootState` and its line here. */
export const trainerSlices: { [Key in Exclude<keyof RootState, ApplicationKey>]: SliceOf<Key> } = {
  // Who works, and where
  auth,
  billing,
  user,
  organizations,

  // The trainer's windows and the session
  mainUI,
  form,
  training,
  trainingContext,
  walkthrough,

  // The test and its steps
  recordingState,

  // What steps use
  variables,
  snippets,
  emails,
  databaseConnection,
  flows,
  branches,
  deployments,
  findSummaries,
  selectorOverrides,

  // Picking elements, previews
  hover,
  selections,
  codeEditor,

  // Running steps
  replay,
  downloads,
  uploads,
  pdfs,
  testGeneration,
};

/**
 * The two parts have no key in common, so the order of the spreads does not matter.
 */
export const allSlices: Slices = { ...trainerSlices, ...applicationSlices };
