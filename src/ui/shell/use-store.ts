import { useDispatch, useSelector } from 'react-redux';
import type { Dispatch } from '../../trainer/store/action.ts';
import type { RootState } from '../../trainer/store/state.ts';

/** The window's mirror of the store; what is dispatched goes to the main process. */
export const useAppDispatch = useDispatch.withTypes<Dispatch>();
/** Windows beside the trainer's hold `slicesBesideTrainer` alone. */
export const useAppSelector = useSelector.withTypes<RootState>();
