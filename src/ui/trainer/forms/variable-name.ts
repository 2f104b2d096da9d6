import { EXCLUDED_USER_VARIABLE_NAMES, isValidUserVariableName } from '../../../model/page/index.ts';
import { invalid } from '../../kit/form.tsx';

/** What is wrong with a name that somebody gives to a variable; nothing where it can be used. */
export function wrongVariableName(name: string): string | undefined {
  if (EXCLUDED_USER_VARIABLE_NAMES.includes(name)) {
    return invalid('variables:variable.validation.name.nonreserved');
  }
  return isValidUserVariableName(name) ? undefined : invalid('trainer:custom.find.invalid.variable.name');
}
