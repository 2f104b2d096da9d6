/*
 * Turns the variables of a session into sorted rows for the table, with values made readable,
 * placeholders translated and concealed values masked. Each record is looked at twice, as it was
 * at first and as it is now, and the current value is filled in only where the two differ.
 */
import {
  convertLegacySourceToVariableSource,
  createPatternHumanizer,
  flattenVariables,
  HIDDEN_VALUE,
} from '../../../model/page/index.ts';
import {
  CREDENTIALS_PLACEHOLDER,
  EMPTY_VARIABLE_VALUE_PLACEHOLDER,
  ORDINAL_INDEX_LOOP_VARIABLE,
} from '../../../model/page/template/index.ts';
import type { getPresentVariableState, getTrainingSessionState } from '../../../trainer/store/selectors.ts';
import { hidesFirst, type VariableRecord, valueAtFirst } from '../../../trainer/store/slices/variables.ts';
import { caseInsensitiveNaturalCompare } from '../../kit/text-comparison.ts';
import { stringify } from '../../kit/values.ts';
import type { Text } from '../../shell/texts/use-text.ts';
import { describeVariableSource } from './variable-source.ts';
import type { VariableRow } from './variables-table.tsx';

/** What stands where no value is yet, and what is said of it. */
const placeholders: Record<string, string> = {
  [EMPTY_VARIABLE_VALUE_PLACEHOLDER]: 'variables:value.unknown',
  [CREDENTIALS_PLACEHOLDER.properties.username]: 'variables:value.credentials.none',
};

/**
 * A missing or empty index means that the variable did not come out of a step.
 */
const isFromStep = ({ flowStepIndex }: VariableRecord): boolean =>
  Array.isArray(flowStepIndex) && flowStepIndex.length > 0;

/** All variables of the session; first those whose value the user can choose. */
export function getVariableRows(
  variables: ReturnType<typeof getPresentVariableState>,
  session: ReturnType<typeof getTrainingSessionState>,
  t: Text,
): VariableRow[] {
  // Placeholders are checked before hiding, so a concealed variable without a value still says so.
  // Object.hasOwn keeps a value such as "constructor" from matching an inherited key.
  const shown = (value: string, isHidden: boolean): string => {
    // Where there is none, nothing is hidden.
    if (Object.hasOwn(placeholders, value)) return t(placeholders[value]!);
    return isHidden ? HIDDEN_VALUE : value;
  };
  const all = flattenVariables(variables.variables) as Record<string, VariableRecord>;
  // A value may be made of others, which people know by their own names.
  const toShown = createPatternHumanizer(all);
  const written = (value: unknown): string => toShown(stringify(value));
  const toRow = (variable: VariableRecord): VariableRow => {
    const { name, humanizedName, value, readOnly = false, maskDisplay = false } = variable;
    // The initial entry is looked up by name alone, so it is skipped for a step's variable, which
    // uses the source of its own record instead.
    const given = isFromStep(variable) ? undefined : variables.initial[name];
    const source = given ?? { source: convertLegacySourceToVariableSource(variable.source) };
    const isGiven = (text: string) => text !== '' && text !== EMPTY_VARIABLE_VALUE_PLACEHOLDER;
    const initial = written(valueAtFirst(variables, variable));
    // With "Kyoto" at first and "Nara" now, the row gets "Nara". With "Kyoto" in both, it gets an
    // empty string, which stands for the initial value.
    const current = written(value);
    const isEmpty = !isFromStep(variable) && !isGiven(initial);
    // An index below 1, such as 0, is shown as a text about loops instead of a number, and its
    // current value stays empty.
    const isOutsideLoops = name === ORDINAL_INDEX_LOOP_VARIABLE.name && Number(value) < 1;
    return {
      name,
      humanizedName,
      value: isOutsideLoops
        ? t('variables:value.loop')
        : isEmpty
          ? t('variables:value.none')
          : shown(initial, hidesFirst(variables, variable)),
      ...describeVariableSource(t, session, source),
      currentValue:
        isOutsideLoops || current === initial || !isGiven(current)
          ? ''
          : maskDisplay
            ? HIDDEN_VALUE
            : current,
      disabled: readOnly,
    };
  };
  // False counts as 0 and true as 1, so editable rows come first. Within each group names compare
  // naturally, which puts a9 before a10.
  return Object.values(all)
    .map(toRow)
    .sort(
      (a, b) =>
        Number(a.disabled) - Number(b.disabled) ||
        caseInsensitiveNaturalCompare(a.humanizedName, b.humanizedName),
    );
}
