import { type FindElementDescriptor, quoted, say } from '../../model/page/index.ts';
import { explainUnchangingCheck } from '../../model/steps/index.ts';
import {
  isGetVariableDescriptor,
  isJavaScriptActionDescriptor,
  type ValueCheckDescriptor,
} from '../../model/steps/script/index.ts';
import { DocumentGone } from '../chrome/script-worlds.ts';
import type { StepOutcome, StepRun } from '../step-run.ts';
import { runSnippet } from '../values/snippets.ts';
import { check } from '../values/value-check.ts';
import { asserted, decided } from '../values/verdict.ts';
import type { Verbs } from './verbs.ts';

export const checkVerbs: Verbs<
  'assert' | 'conditional_if' | 'conditional_else_if' | 'conditional_else' | 'conditional_end'
> = {
  assert: async (descriptor, run) => {
    const seconds = (descriptor.find as { findOptions?: { waitUntil?: { timeoutSeconds?: number } } })
      .findOptions?.waitUntil?.timeoutSeconds;
    // A variable stays as it is, however long one looks at it.
    const isFixed = isGetVariableDescriptor(descriptor.find);
    const holdMs = isFixed ? 0 : Math.max(run.patience.assert, (seconds ?? 0) * 1000);
    const result = await asserted(check(descriptor, run, { holdMs }), descriptor.onFailure);
    return { ...result, ...remarkOn(descriptor) };
  },

  conditional_if: decide,
  conditional_else_if: decide,
  conditional_else: async () => say`The steps of the other branch follow.`,
  conditional_end: async () => say`The condition ends here.`,
};

type Condition = Parameters<Verbs<'conditional_if'>['conditional_if']>[0];

/** A page that changes while it is asked has not answered. */
async function decide(descriptor: Condition, run: StepRun): Promise<StepOutcome> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await judgeCondition(descriptor, run);
    } catch (error) {
      if (!(error instanceof DocumentGone) || attempt === maxAttempts) throw error;
      run.recall.finishActing();
    }
  }
}

const maxAttempts = 3;

/** The status tells whether the branch is taken; a value that cannot be found means that it is not. */
async function judgeCondition(descriptor: Condition, run: StepRun): Promise<StepOutcome> {
  if ('javaScript' in descriptor && isJavaScriptActionDescriptor(descriptor.javaScript)) {
    const value = await runSnippet(run, descriptor.javaScript.javaScript);
    return decided({ holds: Boolean(value), because: say`The script gave ${quoted(String(value))}` });
  }
  const { condition } = run.patience;
  const verdict = await check(descriptor as never, run, { holdMs: 0, findMs: condition });
  return { ...decided(verdict), ...remarkOn(descriptor as ValueCheckDescriptor) };
}

/** Checks from before keep what they compare, and are still green whatever happens. */
function remarkOn({ find, extractDescriptor, conditionDescriptor }: ValueCheckDescriptor) {
  const { selector } = (find as Partial<FindElementDescriptor>).findTarget ?? {};
  const comparator = 'comparisonType' in conditionDescriptor ? conditionDescriptor.comparisonType : undefined;
  const remark = explainUnchangingCheck(selector, extractDescriptor?.attribute, comparator);
  return remark && { remark };
}
