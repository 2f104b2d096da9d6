import {
  HIDDEN_VALUE,
  LegacyVariableSource,
  quoted,
  say,
  stringify,
  VariableType,
  variableNamed,
} from '../../model/page/index.ts';
import {
  ConditionType,
  type CreateVariableMobileDescriptor,
  isAIPromptCondition,
  isGetViewportDescriptor,
  type OnFailure,
  type ValueCheckDescriptor,
  VariableGenerator,
} from '../../model/steps/script/index.ts';
import { absenceMs } from '../finding/finding.ts';
import { StepFailure } from '../step-failure.ts';
import { judgeByPrompt } from '../values/prompt-check.ts';
import { saveVariable } from '../values/values.ts';
import {
  asserted,
  decided,
  isWantedThere,
  judgeValue,
  numberOf,
  partOf,
  tellPresence,
  type Verdict,
} from '../values/verdict.ts';
import { type AnyMobileFind, type DeviceRun, phraseOfFind } from './device-run.ts';
import type { DeviceVerb } from './steps.ts';
import { pictureOf } from './visual-find.ts';

/** The attributes by which pages and other apps know the same things. */
const attributeNames: Record<string, string> = {
  innerText: 'text',
  contentDesc: 'content-desc',
  resourceId: 'resource-id',
};

/** Screens take a moment to show what a tap leads to, and longer where they say that they are loading. */
async function isThere(find: AnyMobileFind, isWanted: boolean, run: DeviceRun): Promise<boolean> {
  const there = await run.until(() => run.isThere(find), Boolean, isWanted ? 0 : absenceMs);
  if (there || !(await run.isLoading())) return there;
  const isLoading = () => run.isLoading();
  await run.until(isLoading, isWaiting => !isWaiting, run.patience.act);
  return run.isThere(find);
}

async function judge(check: ValueCheckDescriptor, run: DeviceRun, findMs: number): Promise<Verdict> {
  const find = check.find as AnyMobileFind;
  const { conditionDescriptor: condition, extractDescriptor, countDescriptor } = check;
  if (isAIPromptCondition(condition)) {
    return judgeByPrompt(run.session, condition, async () =>
      pictureOf(run, isGetViewportDescriptor(check.find) ? undefined : await run.findValue(find, findMs)),
    );
  }
  if (condition.conditionType === ConditionType.Presence) {
    const isWanted = isWantedThere(condition);
    const there = await isThere(find, isWanted, run);
    return { holds: there === isWanted, because: tellPresence(phraseOfFind(find), there) };
  }
  const { variables } = run.session;
  if (countDescriptor) {
    const subject = numberOf(phraseOfFind(find));
    return judgeValue({ subject, value: await run.count(find) }, condition, variables);
  }
  const attribute = extractDescriptor?.attribute ?? 'text';
  const target = await run.findValue(find, findMs);
  const value = await target.read(attributeNames[attribute] ?? attribute);
  const subject = partOf(attribute, target.phrase);
  return judgeValue({ subject, value, isSecret: target.isSecret, kind: 'attribute' }, condition, variables);
}

/** Looks until the check holds, or the time is over. */
function holdsWithin(holdMs: number, check: ValueCheckDescriptor, run: DeviceRun, findMs: number) {
  return run.until(
    () => judge(check, run, findMs),
    ({ holds }) => holds,
    // A model that is asked often enough agrees at some time.
    isAIPromptCondition(check.conditionDescriptor) ? 0 : holdMs,
  );
}

const assertOnDevice: DeviceVerb<ValueCheckDescriptor & { onFailure?: OnFailure }> = (check, run) => {
  const seconds = (check.find as AnyMobileFind).findOptions?.waitUntil?.timeoutSeconds ?? 0;
  const holdMs = Math.max(run.patience.assert, seconds * 1000);
  return asserted(holdsWithin(holdMs, check, run, run.patience.find), check.onFailure);
};

const decideOnDevice: DeviceVerb<ValueCheckDescriptor> = async (check, run) => {
  const findMs = run.patience.condition;
  return decided(await holdsWithin(findMs, check, run, findMs));
};

const keepVariable: DeviceVerb<CreateVariableMobileDescriptor> = async (descriptor, run) => {
  const { name, generator, find } = descriptor;
  const { variables } = run.session;
  const keep = (
    value: unknown,
    variableType: VariableType,
    source: LegacyVariableSource,
    isSecret = false,
  ) => {
    saveVariable(variables, name, value, { variableType, source, ...(isSecret && { maskDisplay: true }) });
    const said = say`Kept ${quoted(isSecret ? HIDDEN_VALUE : stringify(value))} in the variable ${quoted(name)}.`;
    return { said, ...(value === '' && { remark: say`${variableNamed(name)} is empty.` }) };
  };
  if (generator.type === VariableGenerator.ELEMENT_COUNT) {
    const count = await run.count(find as AnyMobileFind);
    return keep(count, VariableType.ELEMENT_COUNT, LegacyVariableSource.ELEMENT_COUNT);
  }
  const target = await run.findValue(find as AnyMobileFind);
  const attribute = generator.attribute ?? 'text';
  const value = await target.read(attributeNames[attribute] ?? attribute);
  if (value === undefined) {
    throw new StepFailure(say`There is no value to keep: ${partOf(attribute, target.phrase)} is not set.`);
  }
  const { ELEMENT_PROPERTY } = VariableType;
  return keep(value, ELEMENT_PROPERTY, LegacyVariableSource.ELEMENT_PROP, target.isSecret);
};

/** Checks on elements of the screen; those on anything else are no matter of the device. */
export const checkVerbs = {
  assert: assertOnDevice,
  conditional_if: decideOnDevice,
  conditional_else_if: decideOnDevice,
  create_variable_mobile: keepVariable,
};
