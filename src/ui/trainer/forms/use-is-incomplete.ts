import { useEffect } from 'react';
import { type FieldValues, type UseFormReturn, useWatch } from 'react-hook-form';

/** Whether saving would only say what is missing or wrong. The button says so beforehand, in every form alike. */
export function useIsIncomplete<Values extends FieldValues>({
  control,
  formState,
}: Pick<UseFormReturn<Values, unknown, unknown>, 'control' | 'formState'>): boolean {
  const values = useWatch({ control });
  // Fields that a choice elsewhere has filled in are judged, too.
  // biome-ignore lint/correctness/useExhaustiveDependencies: for each change
  useEffect(() => {
    void control._setValid();
  }, [control, values]);
  return !formState.isValid;
}
