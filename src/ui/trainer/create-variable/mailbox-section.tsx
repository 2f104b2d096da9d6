import { useFormContext, useWatch } from 'react-hook-form';
import { addUserNamespace, textOf } from '../../../model/page/index.ts';
import { EMPTY_VARIABLE_VALUE_PLACEHOLDER } from '../../../model/page/template/index.ts';
import { getVariables } from '../../../trainer/store/selectors.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { Readout } from '../forms/readout.tsx';
import type { VariableValues } from './variable-values.ts';

/** The service gives the address when the variable is saved. */
export function MailboxSection() {
  const text = useText('trainer');
  const { control } = useFormContext<VariableValues>();
  const name = useWatch({ control, name: 'variableName' });
  // The step's own variable is usable only after it.
  const variables = useAppSelector(getVariables);
  const known = name ? variables[addUserNamespace(name)] : undefined;
  return (
    <Readout
      label={text('trainer.variable.set.current')}
      value={known ? textOf(known.value) : EMPTY_VARIABLE_VALUE_PLACEHOLDER}
    />
  );
}
