import type {
  Flow,
  FlowConfiguration,
  FlowItem,
  StepIndex,
  StepVariable,
} from '../../../model/steps/index.ts';
import { request } from '../background-requests.ts';
import type { SelectionTarget } from '../slices/selections.ts';
import type { TrainingSession } from '../slices/training.ts';

/**
 * How windows record: each of these asks the main store, which alone knows the test browser and has the newest
 * state. The main process's own code may dispatch them too.
 */

/**
 * Records a step before the cursor, or in place of the one at the index. The cursor goes past a new step, unless
 * the caller runs the step itself and gives false.
 */
export const recordFlowItem = request(
  'B_RECORD_FLOW_ITEM',
  (item: FlowItem, index?: StepIndex, noPlaybackAfterInsert?: boolean) => ({
    item,
    index,
    noPlaybackAfterInsert,
  }),
);
export const recordInsertedStep = recordFlowItem;

/** Records a step for the page that the user looks at, or for that of the picked element, and carries it out. */
export const recordNewStep = request('B_RECORD_NEW_STEP', (item: FlowItem) => ({ item }));

export interface FlowParameterOverride {
  name: string;
  overrideValue: string;
}

/** Puts a reusable flow at the cursor. */
export const recordFlow = request(
  'B_INSERT_FLOW',
  (flow: Flow, trainingSession: TrainingSession, overrides?: readonly FlowParameterOverride[]) => ({
    flow,
    trainingSession,
    ...(overrides && {
      flowParameterOverrides: Object.fromEntries(
        overrides.map(({ name, overrideValue }) => [name, overrideValue]),
      ),
    }),
  }),
);

export interface FlowUpdate {
  flow: Flow;
  /** Of the flow's step; without it the flow is new. */
  index?: StepIndex;
  flowConfiguration?: FlowConfiguration;
}

/** What a form has changed of a flow, or a new flow at the cursor that takes in the selected steps. */
export const updateFlow = request('B_UPDATE_FLOW', (update: FlowUpdate) => update).answers<void>();

export const createFlow = (flow: Flow) => updateFlow({ flow });

/** What an assertion form says of the picked element. */
export interface GivenAssertion {
  assertionType?: string | undefined;
  assertionTarget?: string | undefined;
  expectedValue?: unknown;
  elementAttrProp?: { value: string } | undefined;
  variable?: StepVariable | undefined;
  listener?: string | undefined;
  extractionType?: string | undefined;
  wrapInConditional?: boolean | undefined;
  /** The step keeps the others as they are. */
  [field: string]: unknown;
}

export interface SelectionParameters {
  assertion?: GivenAssertion;
  variable?: Partial<StepVariable> & { action?: string };
  text?: string;
}

/** Of the three parameters the first one that is there counts. */
export interface RecordedSelection {
  /** The selected element, as the page told of it. */
  target: SelectionTarget;
  index?: StepIndex | undefined;
  selectionParameters?: SelectionParameters;
}

export const recordSelection = request('B_RECORD_SELECTION', (selection: RecordedSelection) => selection);

export interface RecordedOption {
  target?: SelectionTarget;
  step?: {
    actionType?: string;
    variable?: Record<string, unknown>;
    selectOptionType?: string;
    selectionSelector?: Record<string, unknown>;
  };
  inputData?: string;
  flowStepIndex?: StepIndex | undefined;
  selectType?: string;
}

export const recordSelectOption = request('B_RECORD_SELECT_OPTION', (option: RecordedOption) => option);
