import { useEffect } from 'react';
import { type FieldValues, type Path, type UseFormReturn, useWatch } from 'react-hook-form';

/** Whether saving would only say what is missing or wrong. The button says so beforehand, in every form alike. */
export function useIsIncomplete<Values extends FieldValues>({
  control,
  formState,
  trigger,
}: Pick<UseFormReturn<Values, unknown, unknown>, 'control' | 'formState' | 'trigger'>): boolean {
  const values = useWatch({ control });
  const { errors, isValid } = formState;
  // biome-ignore lint/correctness/useExhaustiveDependencies: for each change
  useEffect(() => {
    // What is said of one field may be settled by another.
    const wrong = Object.keys(errors).filter(name => name !== 'root') as Path<Values>[];
    if (wrong.length) void trigger(wrong);
    void control._setValid();
  }, [control, values]);
  return !isValid;
}
