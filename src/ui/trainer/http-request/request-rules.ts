import { z } from 'zod';
import { invalid } from '../../kit/form.tsx';
import { answerCheck, answerVariableName } from '../answers/rules.ts';

export const isUnfinished = (url: string): boolean => /^\s*(https?:\/\/)?\s*$/i.test(url);

export const requestRules = z.looseObject({
  method: z.looseObject({ value: z.string().min(1), label: z.string().min(1) }, invalid('required')),
  // The field begins with a scheme, which is no address yet.
  url: z.string().refine(url => !isUnfinished(url), invalid('required')),
  assertions: z.array(answerCheck),
  variables: z.array(z.looseObject({ name: answerVariableName })),
});
