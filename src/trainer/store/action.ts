import type { RootState } from './state.ts';

/** One "track" event of the product analytics. */
export interface AnalyticsRecord {
  eventType: 'track';
  eventPayload: {
    event: string;
    properties: Record<string, unknown>;
    integrations?: Record<string, boolean>;
  };
}

export interface ActionMeta {
  /** "local": the action stays in the process in which it is dispatched. */
  scope?: 'local';
  /** Reaches the windows even when it is local. */
  overrideLocal?: boolean;
  analytics?: AnalyticsRecord;
}

/** A route of the trainer window. */
export interface NavigationRequest {
  path: string;
  search?: string;
}

/** Plain data: it travels between processes. Arguments stand beside `type`, never wrapped. */
export interface StoreAction {
  type: string;
  meta?: ActionMeta;
  overrideLocal?: boolean;
  /** Changes a slice that keeps its past without an undo step of its own, and leaves redo possible. */
  withoutUndoStep?: boolean;
  /** Shown by the trainer window once the action is applied; never reaches a slice. */
  navigationRequest?: NavigationRequest;
  [field: string]: unknown;
}

/** For what another process has sent. */
export const isStoreAction = (value: unknown): value is StoreAction =>
  typeof value === 'object' && value !== null && 'type' in value && typeof value.type === 'string';

/** An action that carries these fields. */
export type ActionWith<Fields> = StoreAction & Fields;

/** The action that a creator makes, for the reductions that take it. */
export type ActionOf<Creator extends (...args: never[]) => StoreAction> = ReturnType<Creator>;

export const BACKGROUND_ACTION = 'BACKGROUND_ACTION';

declare const result: unique symbol;

/** Carried out by the main store alone, by the handler registered for its type; no slice sees it. */
export interface BackgroundRequest<Result = unknown> extends StoreAction {
  type: `B_${string}` | typeof BACKGROUND_ACTION;
  /** What is asked for, where its own type does not begin with "B_". */
  proxiedAction?: { type: string; action: object };
  /** Never there: the compiler knows by it what the handler gives. */
  [result]?: Result;
}

export type GetState = () => RootState;

/** A deferred action: runs in the process that dispatches it. */
export type Thunk<Result = void> = (dispatch: Dispatch, getState: GetState) => Result;

export interface Dispatch {
  <Result>(thunk: Thunk<Result>): Result;
  /** The promise of what the request's handler gives. */
  <Result>(request: BackgroundRequest<Result>): Promise<Result>;
  (action: StoreAction): void;
}

export const isBackgroundRequest = (action: StoreAction): action is BackgroundRequest =>
  action.type === BACKGROUND_ACTION || action.type.startsWith('B_');

/** A request for the main store whose own type does not begin with "B_". */
export function backgroundAction(type: string, action?: object | null): BackgroundRequest {
  if (typeof action === 'function') {
    throw new Error('Cannot alias functional (thunk) actions to the background');
  }
  return { type: BACKGROUND_ACTION, proxiedAction: { type, action: action ?? {} } };
}

export const SEGMENT_TRACKING_EVENT = 'SEGMENT_TRACKING_EVENT';

/** The `meta` of an action that is also an analytics event. */
export function segmentEventPayload(
  event: string,
  properties: Record<string, unknown> = {},
  integrations?: Record<string, boolean>,
): { analytics: AnalyticsRecord } {
  return {
    analytics: {
      eventType: 'track',
      eventPayload: { event, properties, ...(integrations && { integrations }) },
    },
  };
}

export const segmentEventPayloadForMarketo = (event: string, properties: Record<string, unknown> = {}) =>
  segmentEventPayload(event, properties, { 'Marketo V2': true });

/** An action that is nothing but an analytics event. */
export const trackSegmentEvent = (event: string, properties: Record<string, unknown> = {}): StoreAction => ({
  type: SEGMENT_TRACKING_EVENT,
  meta: segmentEventPayload(event, properties),
});

/** A session begins: every slice that holds data of one session starts anew. */
export const INITIALIZE_TRAINING_SESSION = 'INITIALIZE_TRAINING_SESSION';
/** A session has ended: the same slices forget it. */
export const RESET_TRAINING_STATE = 'RESET_TRAINING_STATE';
export const resetTrainingSessionRecording = (): StoreAction => ({ type: RESET_TRAINING_STATE });

/** An existing test is loaded into the session. */
export const LOAD_JOURNEY = 'LOAD_JOURNEY';

export enum FlowActionTypes {
  DELETE_FLOW = 'DELETE_FLOW',
  DELETE_FLOW_ITEM = 'DELETE_FLOW_ITEM',
  EXPAND_CONTRACT_FLOW = 'EXPAND_CONTRACT_FLOW',
  MOVE_FLOW_ITEM = 'MOVE_FLOW_ITEM',
  RECORD_FLOW = 'RECORD_FLOW',
  CREATE_FLOW = 'CREATE_FLOW',
  RECORD_FLOW_ITEM = 'RECORD_FLOW_ITEM',
  RECORD_AI_GENERATED_STEP = 'RECORD_AI_GENERATED_STEP',
  TRAINING_SAVE_SUCCESS = 'TRAINING_SAVE_SUCCESS',
  TRAINING_SAVE_FAILURE = 'TRAINING_SAVE_FAILURE',
  BULK_CHANGE_ASSERT_ON_FAILURE = 'BULK_CHANGE_ASSERT_ON_FAILURE',
  BULK_COPY_AND_PASTE_SELECTED_STEPS = 'BULK_COPY_AND_PASTE_SELECTED_STEPS',
  BULK_DUPLICATE_SELECTED_STEPS = 'BULK_DUPLICATE_SELECTED_STEPS',
}
