import { createContext, useContext } from 'react';
import type { ItemDefinition } from '../../../../api-tests/document/request-steps.ts';
import type { MultiSelection, SelectedStep } from '../../../../api-tests/document/types.ts';
import type { RequestState } from '../../use-request.ts';

type GenerateTestMutation = RequestState<{ intent: string }, { steps: ItemDefinition[] }>;

interface ApiTestEditor {
  multiselectedSteps: MultiSelection;
  setMultiselectedSteps: (selection: MultiSelection) => void;
  deleteStep: (flowIndex: number, stepIndex: number) => void;
  /** What the test should do, in the user's words. */
  intent: string;
  setIntent: (intent: string) => void;
  /** Absent where nothing is generated. */
  generateTestMutation: GenerateTestMutation | undefined;
}

const missing = undefined as never;

export const ApiTestEditorContext = createContext<ApiTestEditor>(missing);
ApiTestEditorContext.displayName = 'ApiTestEditorContext';
export const useApiTestEditor = (): ApiTestEditor => useContext(ApiTestEditorContext);

interface ApiTestVariables {
  /** Set while this window is open, by hand or by a run. */
  variableCurrentValues: Record<string, string>;
  /** The input at the place in the test's list. */
  removeVariable: (index: number) => void;
  updateVariable: (name: string, currentValue: string) => void;
  /** Names whose values come from credentials. */
  secretNames: readonly string[];
}

export const ApiTestVariablesContext = createContext<ApiTestVariables>(missing);
ApiTestVariablesContext.displayName = 'ApiTestVariablesContext';
export const useApiTestVariables = (): ApiTestVariables => useContext(ApiTestVariablesContext);

export type StepSelection = readonly [selected: SelectedStep, select: (selected: SelectedStep) => void];

export const SelectedStepContext = createContext<StepSelection>(missing);
SelectedStepContext.displayName = 'SelectedStepContext';
export const useSelectedStep = (): StepSelection => useContext(SelectedStepContext);
