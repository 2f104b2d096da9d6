/*
 * Assembles the main store from the shared store factory and the middleware that belongs to the
 * main side. An optional state lets the store start from an existing one.
 */
import type { Middleware } from 'redux';
import { tellPagesOfSelection } from '../editing/selections.ts';
import { askForOtherTests } from '../recording/shared-steps.ts';
import { keepContextInLine } from '../replay/keep-context.ts';
import { createTrainerStore } from '../store/create-store.ts';
import type { RootState } from '../store/state.ts';
import type { TrainerStore } from '../store/store.ts';
import { keepVariablesInLine } from '../variables/keep-variables.ts';
import { customVornForwardToRenderer } from './forward.ts';
import { carryOutRequests, logActions, showRequestedRoute, trackAnalytics } from './middleware.ts';
import { pushToPages } from './page-pushes.ts';

/**
 * The order matters: Redux passes an action along the list, so logActions meets it first and
 * keepContextInLine last, and a middleware that holds an action back hides it from those below.
 */
const mainMiddleware: Middleware[] = [
  logActions,
  askForOtherTests,
  trackAnalytics,
  showRequestedRoute,
  carryOutRequests,
  customVornForwardToRenderer,
  pushToPages,
  tellPagesOfSelection,
  keepVariablesInLine,
  keepContextInLine,
];

/** The authoritative store. */
export const createMainStore = (state?: RootState): TrainerStore => createTrainerStore(mainMiddleware, state);
