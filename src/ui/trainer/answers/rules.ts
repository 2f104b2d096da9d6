import { z } from 'zod';
import { findMismatch } from '../../../model/steps/script/index.ts';
import type { Option } from '../../../trainer/store/http-step-options.ts';
import { invalid } from '../../kit/form.tsx';
import { stringify } from '../../kit/values.ts';
import { wrongVariableName } from '../forms/variable-name.ts';

/** The name of a variable that a step takes from an answer. */
export const answerVariableName = z
  .string()
  .min(1, invalid('trainer:answer.name.required'))
  .superRefine((name, context) => {
    const message = name && wrongVariableName(name);
    if (message) context.addIssue({ code: 'custom', message });
  });

/** A check of an answer, with what it is compared with. */
export const answerCheck = z.looseObject({}).superRefine(({ assertion, value }, context) => {
  const comparator = (assertion as Option | undefined)?.value ?? '';
  const mismatch = findMismatch(comparator, '', stringify(value));
  const problem =
    (mismatch === 'nothing expected' && 'required') ||
    (mismatch === 'no pattern' && 'trainer:assertion.pattern.invalid');
  if (problem) context.addIssue({ code: 'custom', path: ['value'], message: invalid(problem) });
});
