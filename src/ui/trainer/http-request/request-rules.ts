import { z } from 'zod';
import { invalid } from '../../kit/form.tsx';
import { answerVariableName } from '../answers/rules.ts';

export const requestRules = z.looseObject({
  method: z.looseObject({ value: z.string().min(1), label: z.string().min(1) }, invalid('required')),
  url: z.string().trim().min(1, invalid('required')),
  variables: z.array(z.looseObject({ name: answerVariableName })),
});
