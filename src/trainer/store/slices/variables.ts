import type { Slice } from '../slice.ts';

/** A variable of the session. */
export interface VariableRecord {
  /** Full dotted name; user variables begin with "user.". */
  name: string;
  humanizedName: string;
  variableType?: string;
  source?: string;
  value?: any;
  unresolvedValue?: any;
  readOnly?: boolean;
  maskDisplay?: boolean;
  /** Of the step that creates it; empty for a variable that exists from the start. */
  flowStepIndex?: number[] | number;
  [field: string]: any;
}

export interface VariableState {
  /** Nested by the parts of the dotted names. */
  variables: Record<string, any>;
  /** The test's declared inputs. */
  userDefinedVariables: Record<string, VariableRecord>;
  initial: Record<string, any>;
  variablesPristine: boolean;
  currentVariablesHash?: string;
  savedVariablesHash?: string;
  /** Of the page shown now, for the form of cookie variables. */
  cookies?: any[];
}

export const SET_VARIABLE = 'SET_VARIABLE';
export const REMOVE_VARIABLE = 'REMOVE_VARIABLE';

export const variables: Slice<VariableState> = {
  initial: () => ({ variables: {}, userDefinedVariables: {}, initial: {}, variablesPristine: true }),
  cases: {},
  history: { grouped: [SET_VARIABLE, REMOVE_VARIABLE] },
};
