import {
  type FindOptions,
  findShownValues,
  findVariables,
  flattenVariables,
  mapFinds,
  type ShownValue,
  stringify,
} from '../../model/page/index.ts';
import { type FlowItem, isStepWithReusableFlow, type TrainerStep } from '../../model/steps/index.ts';
import { getFlowSteps, getNextStepIndex, getPresentVariableState } from '../store/selectors.ts';
import { walkSteps } from '../store/slices/recording-state/selection.ts';
import type { VariableRecord } from '../store/slices/variables.ts';
import type { RootState } from '../store/state.ts';
import { mapCreateVariableStepsToVariableNames } from '../variables/created-variables.ts';

/** Of the test itself, of what is given to it, and of who logs in; in a flow, those of its parameters, too. */
const telling = { inTest: /^user\.|\.username$/, inFlow: /^(user|flow)\.|\.username$/ };

/**
 * An element that shows the value of a variable, such as a name made up for this run, says something else in the next.
 */
export function withShownValues(item: FlowItem, state: RootState, index = getNextStepIndex(state)): FlowItem {
  const { elementSelectors, findDescriptor, selector, selectorPrototype, shadowParents, vornStep } = item;
  const download = item.detectedDownloadEvent as { file_name?: string } | undefined;
  const optionsOf = (recorded: unknown, given: FindOptions | undefined) =>
    describeShown(recorded, given, state, index.length > 1);
  if (vornStep) {
    const described = mapFinds(vornStep, ({ findOptions, ...find }) => ({
      ...find,
      ...optionsOf(find, findOptions),
    }));
    return { ...item, vornStep: described };
  }
  const recorded = [
    elementSelectors,
    findDescriptor,
    selector,
    selectorPrototype,
    shadowParents,
    download?.file_name,
  ];
  const { findOptions, ...others } = item;
  return { ...others, ...optionsOf(recorded, findOptions) };
}

function describeShown(
  recorded: unknown,
  given: FindOptions | undefined,
  state: RootState,
  isInFlow: boolean,
): { findOptions?: FindOptions } {
  const { shownValues: before = [], ...findOptions } = given ?? {};
  const kept = findShownValues(recorded, before);
  const present = findShownValues(recorded, presentValues(state, isInFlow));
  const added = present.filter(
    ({ variable }) => !kept.some(each => each.variable === variable) && isOfSteps(variable, state),
  );
  const shownValues = [...kept, ...added];
  if (!shownValues.length && !before.length) return given ? { findOptions: given } : {};
  return { findOptions: { ...findOptions, ...(shownValues.length > 0 && { shownValues }) } };
}

function presentValues(state: RootState, isInFlow: boolean): ShownValue[] {
  const names = isInFlow ? telling.inFlow : telling.inTest;
  const all: VariableRecord[] = Object.values(flattenVariables(getPresentVariableState(state).variables));
  return all.flatMap(({ name, value, maskDisplay }) => {
    const isPlain = typeof value === 'string' || typeof value === 'number';
    return isPlain && !maskDisplay && names.test(name)
      ? { variable: `{{@${name}}}`, value: stringify(value) }
      : [];
  });
}

/** A value that no step has made or used may stand in the page by chance. */
function isOfSteps(variable: string, state: RootState): boolean {
  const name = variable.slice('{{@'.length, -'}}'.length);
  const names = [name, name.replace(/^user\./, '')];
  const reads = (step: TrainerStep) => {
    const given = isStepWithReusableFlow(step) ? step.flowConfiguration?.parameters : undefined;
    const read = [...(step.inputVariables?.() ?? []), ...Object.values(given ?? {}).flatMap(findVariables)];
    return read.some(each => names.includes(each));
  };
  return (
    mapCreateVariableStepsToVariableNames(state).has(name) ||
    walkSteps(getFlowSteps(state)).some(({ step }) => reads(step))
  );
}
