import { useFormContext, useWatch } from 'react-hook-form';
import { addUserNamespace, textOf } from '../../../model/page/index.ts';
import { EMPTY_VARIABLE_VALUE_PLACEHOLDER } from '../../../model/page/template/index.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { Readout } from '../forms/readout.tsx';
import { useVariablesOfStep } from '../forms/variables-of-step.tsx';
import type { VariableValues } from './variable-values.ts';

/** The service gives the address when the variable is saved. */
export function MailboxSection() {
  const text = useText('trainer');
  const { control } = useFormContext<VariableValues>();
  const name = useWatch({ control, name: 'variableName' });
  const { usableVariablesAsMap } = useVariablesOfStep();
  const known = name ? usableVariablesAsMap[addUserNamespace(name)] : undefined;
  return (
    <Readout
      label={text('trainer.variable.set.current')}
      value={known ? textOf(known.value) : EMPTY_VARIABLE_VALUE_PLACEHOLDER}
    />
  );
}
