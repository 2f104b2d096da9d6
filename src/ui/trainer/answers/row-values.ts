import type { OutputVariable, ResponseAssertion } from '../../../model/steps/script/index.ts';
import {
  findOption,
  type Option,
  RESPONSE_ASSERTION_TYPES,
} from '../../../trainer/store/http-step-options.ts';

/** A check that a step makes of an answer, while a form edits it. */
export interface CheckRow extends Omit<ResponseAssertion, 'source' | 'assertion'> {
  source: Option | undefined;
  assertion: Option | undefined;
}

/** A variable that a step takes from an answer, with the value that it would get now. */
export interface VariableRow extends Omit<OutputVariable, 'source'> {
  source: Option | undefined;
  value?: unknown;
}

/** A choice that is no longer offered stays what it is. */
export const chosenOption = (value: unknown, options: readonly Option[]): Option | undefined =>
  value === undefined
    ? undefined
    : (findOption(value, options) ?? { value: String(value), label: String(value) });

export const toCheckRow = (check: ResponseAssertion, sources: readonly Option[]): CheckRow => ({
  ...check,
  source: chosenOption(check.source, sources),
  assertion: chosenOption(check.assertion, RESPONSE_ASSERTION_TYPES),
});

export const toVariableRow = (variable: OutputVariable, sources: readonly Option[]): VariableRow => ({
  ...variable,
  source: chosenOption(variable.source, sources),
});

export const fromCheckRow = (row: CheckRow) =>
  ({
    ...row,
    source: row.source?.value,
    target: row.target || undefined,
    assertion: row.assertion?.value,
  }) as ResponseAssertion;

export const fromVariableRow = (row: VariableRow) =>
  ({ ...row, source: row.source?.value, target: row.target || undefined }) as OutputVariable & {
    value?: unknown;
  };
