import {
  capitalized,
  HIDDEN_VALUE,
  type LegacyVariableSource,
  type Phrase,
  phraseOf,
  say,
  stringify,
  type VariableType,
  variableNamed,
} from '../../model/page/index.ts';
import { OnFailure, type RequestRecord } from '../../model/steps/script/index.ts';
import type { StepResult } from '../contract.ts';
import { assertionFailed } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import type { HeldAnswer } from './held-answer.ts';
import { mentionsSecret, resolveText } from './values.ts';
import { explainEmptyCheck, shorten, tellComparison } from './verdict.ts';

const shownLength = 80;

interface CheckedAnswer {
  /** "response" or "result". */
  name: string;
  read(source: string | undefined, target: string | undefined): unknown;
  compare: HeldAnswer['compare'];
  data: Record<string, unknown>;
  variables: { variableType: VariableType | string; source: LegacyVariableSource };
}

/** Keeps what a step wants to keep of an answer, then makes its assertions: what was kept helps to see why one fails. */
export async function judgeAnswer(
  { assertions = [], variables = [], options }: Pick<RequestRecord, 'assertions' | 'variables' | 'options'>,
  answer: CheckedAnswer,
  run: StepRun,
): Promise<Pick<StepResult, 'data' | 'remark'>> {
  const subjectOf = (source: string | undefined, target: string | undefined) =>
    say`the ${[source, target].filter(Boolean).join(' ')} of the ${phraseOf(answer.name)}`;
  let remark: Phrase | undefined;
  const created: object[] = [];
  for (const { name, source, target } of variables) {
    const found = await answer.read(source, target && run.text(target));
    if (found === undefined)
      remark ??= say`${capitalized(subjectOf(source, target))} is not there, so ${variableNamed(name)} is empty.`;
    const value = found ?? '';
    run.saveVariable(name, value, answer.variables);
    created.push({ name: `user.${name}`, humanizedName: name, value });
  }
  const data = { ...answer.data, variables: created };
  for (const { source, target, assertion, value } of assertions) {
    const expected = resolveText(stringify(value), run.session.variables);
    const place = { source, target: target && run.text(target) };
    const { mismatch, actual } = await answer.compare(place, assertion, expected);
    const emptyCheck = explainEmptyCheck(mismatch, value);
    remark ??= emptyCheck;
    if (!mismatch || emptyCheck) continue;
    const subject = subjectOf(source, target);
    const isHidden = mentionsSecret(value, run.session.variables);
    const [shown, shownExpected] = [actual, expected].map(text =>
      isHidden ? HIDDEN_VALUE : shorten(text, shownLength),
    );
    const because = say`${tellComparison(subject, shown!, assertion, shownExpected!, mismatch)}.`;
    const onFailure = options?.onFailure;
    throw assertionFailed(because, {
      data,
      ...(onFailure && onFailure !== OnFailure.FailImmediately && { onFailure }),
    });
  }
  return { data, ...(remark && { remark }) };
}
