import { z } from 'zod';
import { invalid } from '../../kit/form.tsx';
import { answerCheck, answerVariableName } from '../answers/rules.ts';

const target = z.string(invalid('required')).trim().min(1, invalid('required'));

export const queryStepRules = z.looseObject({
  databaseConnectionId: z.string().min(1, invalid('required')),
  snippetDescriptor: z.looseObject({}, invalid('database:query.missing')),
  queryAssertions: z.array(z.looseObject({ target }).and(answerCheck)),
  queryVariables: z.array(z.looseObject({ name: answerVariableName })),
});
