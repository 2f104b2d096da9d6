import { z } from 'zod';
import { isValidUserVariableName } from '../../../model/page/index.ts';
import { invalid } from '../../kit/form.tsx';

/** The name of a variable that a step takes from an answer. */
export const answerVariableName = z
  .string()
  .min(1, invalid('trainer:answer.name.required'))
  .refine(name => !name || isValidUserVariableName(name), invalid('trainer:answer.name.invalid'));
