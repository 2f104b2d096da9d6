import type { Flow, FlowConfiguration, FlowItem, StepIndex } from '../../../model/steps/index.ts';
import type { BackgroundRequest } from '../action.ts';
import type { TrainingSession } from '../slices/training.ts';

/**
 * How windows record: each of these asks the main store, which alone knows the test browser and has the newest
 * state. The main process's own code may dispatch them too.
 */
export enum RecordingRequest {
  B_RECORD_FLOW_ITEM = 'B_RECORD_FLOW_ITEM',
  B_INSERT_FLOW = 'B_INSERT_FLOW',
  B_UPDATE_FLOW = 'B_UPDATE_FLOW',
  B_RECORD_SELECTION = 'B_RECORD_SELECTION',
  B_RECORD_SELECT_OPTION = 'B_RECORD_SELECT_OPTION',
}
const Request = RecordingRequest;

/**
 * Records a step before the cursor, or in place of the one at the index. The cursor goes past a new step, unless
 * the caller runs the step itself and gives false.
 */
export const recordFlowItem = (
  item: FlowItem,
  index?: StepIndex,
  noPlaybackAfterInsert?: boolean,
): BackgroundRequest => ({ type: Request.B_RECORD_FLOW_ITEM, item, index, noPlaybackAfterInsert });
export const recordInsertedStep = recordFlowItem;

export interface FlowParameterOverride {
  name: string;
  overrideValue: string;
}

/** Puts a reusable flow at the cursor. */
export const recordFlow = (
  flow: Flow,
  trainingSession: TrainingSession,
  overrides?: readonly FlowParameterOverride[],
): BackgroundRequest => ({
  type: Request.B_INSERT_FLOW,
  flow,
  trainingSession,
  ...(overrides && {
    flowParameterOverrides: Object.fromEntries(
      overrides.map(({ name, overrideValue }) => [name, overrideValue]),
    ),
  }),
});

export interface FlowUpdate {
  flow: Flow;
  /** Of the flow's step; without it the flow is new. */
  index?: StepIndex;
  flowConfiguration?: FlowConfiguration;
}

/** What a form has changed of a flow, or a new flow at the cursor that takes in the selected steps. */
export const updateFlow = (update: FlowUpdate): BackgroundRequest => ({
  type: Request.B_UPDATE_FLOW,
  ...update,
});

export const createFlow = (flow: Flow = { description: 'New flow' }): BackgroundRequest =>
  updateFlow({ flow });

export interface SelectionParameters {
  assertion?: Record<string, any>;
  variable?: Record<string, any> & { action?: string };
  text?: string;
}

/** Of the three parameters the first one that is there counts. */
export interface RecordedSelection {
  /** The selected element, as the page told of it. */
  target: Record<string, any>;
  index?: StepIndex | undefined;
  selectionParameters?: SelectionParameters;
}

export const recordSelection = (selection: RecordedSelection): BackgroundRequest => ({
  type: Request.B_RECORD_SELECTION,
  ...selection,
});

export interface RecordedOption {
  target?: Record<string, any>;
  step?: {
    actionType?: string;
    variable?: Record<string, any>;
    selectOptionType?: string;
    selectionSelector?: Record<string, any>;
  };
  inputData?: string;
  flowStepIndex?: StepIndex | undefined;
  selectType?: string;
}

export const recordSelectOption = (option: RecordedOption): BackgroundRequest => ({
  type: Request.B_RECORD_SELECT_OPTION,
  ...option,
});
