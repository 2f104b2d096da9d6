import {
  HIDDEN_VALUE,
  LegacyVariableSource,
  quoted,
  say,
  stringify,
  VariableType,
} from '../../model/page/index.ts';
import { isPresence } from '../../model/steps/index.ts';
import {
  ConditionType,
  type CreateVariableMobileDescriptor,
  isAIPromptCondition,
  isGetViewportDescriptor,
  OnFailure,
  type ValueCheckDescriptor,
  VariableGenerator,
} from '../../model/steps/script/index.ts';
import { StepFailure, Undecided, unmet } from '../step-failure.ts';
import { conclude, passed } from '../steps/check-verbs.ts';
import { judgeByPrompt } from '../values/prompt-check.ts';
import { judgeValue, numberOf, partOf, tellPresence, type Verdict } from '../values/value-check.ts';
import { saveVariable } from '../values/values.ts';
import { type AnyMobileFind, type DeviceRun, phraseOfFind } from './device-run.ts';
import type { DeviceVerb } from './steps.ts';
import { pictureOf } from './visual-find.ts';

/** The attributes by which pages and other apps know the same things. */
const attributeNames: Record<string, string> = {
  innerText: 'text',
  contentDesc: 'content-desc',
  resourceId: 'resource-id',
};

async function judge(check: ValueCheckDescriptor, run: DeviceRun, findMs: number): Promise<Verdict> {
  const find = check.find as AnyMobileFind;
  const { conditionDescriptor: condition, extractDescriptor, countDescriptor } = check;
  if (isAIPromptCondition(condition)) {
    return judgeByPrompt(run.session, condition, async () =>
      pictureOf(run, isGetViewportDescriptor(check.find) ? undefined : await run.find(find, findMs)),
    );
  }
  if (condition.conditionType === ConditionType.Presence) {
    if (!isPresence(condition.presenceType))
      throw new Undecided(
        say`vorn does not know how to check that something is ${quoted(condition.presenceType)}.`,
      );
    const there = await run.isThere(find);
    const isWanted = condition.presenceType === 'present';
    return { holds: there === isWanted, because: tellPresence(phraseOfFind(find), there) };
  }
  const { variables } = run.session;
  if (countDescriptor) {
    const subject = numberOf(phraseOfFind(find));
    return judgeValue({ subject, value: await run.count(find) }, condition, variables);
  }
  const attribute = extractDescriptor?.attribute ?? 'text';
  const target = await run.find(find, findMs);
  const value = await target.read(attributeNames[attribute] ?? attribute);
  const subject = partOf(attribute, target.phrase);
  return judgeValue({ subject, value, isSecret: target.isSecret, kind: 'attribute' }, condition, variables);
}

const assertOnDevice: DeviceVerb<ValueCheckDescriptor & { onFailure?: OnFailure }> = async (check, run) => {
  const { onFailure = OnFailure.FailImmediately } = check;
  const lasting = onFailure === OnFailure.FailImmediately ? {} : { onFailure };
  const seconds = (check.find as AnyMobileFind).findOptions?.waitUntil?.timeoutSeconds ?? 0;
  const holdMs = Math.max(run.patience.assert, seconds * 1000);
  try {
    const verdict = await run.until(
      () => judge(check, run, run.patience.find),
      ({ holds }) => holds,
      isAIPromptCondition(check.conditionDescriptor) ? 0 : holdMs,
    );
    if (verdict.holds) return passed(verdict);
    const because = say`${verdict.because}.`;
    throw new StepFailure(say`Assertion failed: ${because}`, unmet(because));
  } catch (error) {
    if (error instanceof StepFailure) Object.assign(error.result, lasting);
    throw error;
  }
};

const decideOnDevice: DeviceVerb<ValueCheckDescriptor> = async (check, run) => {
  const findMs = run.patience.condition;
  return conclude(
    await run.until(
      () => judge(check, run, findMs),
      ({ holds }) => holds,
      isAIPromptCondition(check.conditionDescriptor) ? 0 : findMs,
    ),
  );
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
    return say`Kept ${quoted(isSecret ? HIDDEN_VALUE : stringify(value))} in the variable ${quoted(name)}.`;
  };
  if (generator.type === VariableGenerator.ELEMENT_COUNT) {
    const count = await run.count(find as AnyMobileFind);
    return keep(count, VariableType.ELEMENT_COUNT, LegacyVariableSource.ELEMENT_COUNT);
  }
  const target = await run.find(find as AnyMobileFind);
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
