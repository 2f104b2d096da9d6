import { useRef } from 'react';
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
