import { isListMissing } from '../../../trainer/store/selectors.ts';
import type { WorkspaceList } from '../../../trainer/store/slices/training.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';

/** What to say in place of "there are none" where the service has not said what there is. */
export function useMissingList(list: WorkspaceList): string | undefined {
  const text = useText('trainer');
  return useAppSelector(state => isListMissing(state, list)) ? text(`list.missing.${list}`) : undefined;
}
