/*
 * Builds the validation schema for a form whose given field holds a list of named variables. Each
 * name is checked by itself and then against the others, while further fields pass through
 * unchecked.
 */
import { useMemo } from 'react';
import { z } from 'zod';
import { EXCLUDED_USER_VARIABLE_NAMES, isValidUserVariableName } from '../../../model/page/index.ts';
import { invalid } from '../../kit/form.tsx';

const problem = (rule: string) => invalid(`variables:variable.validation.name.${rule}`);

const nameRules = z
  .string()
  .min(1, problem('required'))
  .refine(name => !EXCLUDED_USER_VARIABLE_NAMES.includes(name), problem('nonreserved'))
  .refine(isValidUserVariableName, problem('valid'));

/** For a form with a list of variables that people name. */
export const useVariableListValidationSchema = (listField: string) =>
  useMemo(
    () =>
      z.looseObject({
        [listField]: z.array(z.looseObject({ name: nameRules })).superRefine((variables, context) => {
          // Every holder of a repeated name gets the error at its own position: for a, b, a these
          // are 0 and 2.
          variables.forEach(({ name }, at) => {
            const isUnique = variables.every((other, place) => place === at || other.name !== name);
            if (isUnique) return;
            context.addIssue({ code: 'custom', path: [at, 'name'], message: problem('unique') });
          });
        }),
      }),
    [listField],
  );
