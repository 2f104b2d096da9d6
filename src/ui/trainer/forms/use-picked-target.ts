import { useEffect, useRef } from 'react';
import type { FieldValues, Path, UseFormReturn } from 'react-hook-form';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';

/**
 * The element that the user has picked since the form was opened. What was picked or marked before it is not meant,
 * and a choice that is called off leaves the one before it.
 */
export function usePickedTarget(): SelectionTarget | undefined {
  const target = useAppSelector(state => state.selections.target);
  const before = useRef(target);
  const picked = useRef<SelectionTarget>(undefined);
  if (target !== before.current && target.findDescriptor) picked.current = target;
  return picked.current;
}

/** Keeps it in a field of the form, where it is a change like others. */
export function usePickedTargetIn<Values extends FieldValues>(
  form: UseFormReturn<Values, unknown, unknown>,
  name: Path<Values>,
): void {
  const picked = usePickedTarget();
  const { setValue } = form;
  useEffect(() => {
    if (picked) setValue(name, picked as never, { shouldDirty: true, shouldValidate: true });
  }, [picked, name, setValue]);
}
