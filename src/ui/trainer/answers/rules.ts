import { z } from 'zod';
import { invalid } from '../../kit/form.tsx';
import { wrongVariableName } from '../forms/variable-name.ts';

/** The name of a variable that a step takes from an answer. */
export const answerVariableName = z
  .string()
  .min(1, invalid('trainer:answer.name.required'))
  .superRefine((name, context) => {
    const message = name && wrongVariableName(name);
    if (message) context.addIssue({ code: 'custom', message });
  });
