import { useEffect, useRef } from 'react';
import { type AnyFind, deepCopy, isStepWithTab, type StepIndex } from '../../../model/steps/index.ts';
import { isVornStepAdapter } from '../../../model/steps/script/index.ts';
import type { Thunk } from '../../../trainer/store/action.ts';
import type { ConfiguredFind } from '../../../trainer/store/actions/find-configuration.ts';
import { saveFindOneStep } from '../../../trainer/store/actions/finds.ts';
import { saveMobileStep } from '../../../trainer/store/actions/mobile.ts';
import { FindConfigurationEditMode } from '../../../trainer/store/find-configuration/options.ts';
import { getRootPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import {
  cancelSelection,
  completeSelection,
  promptSelectionIntent,
  SelectionPhase,
  type SelectionTarget,
} from '../../../trainer/store/slices/selections.ts';
import { Loading } from '../../kit/loading.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { TrainerErrorBoundary } from '../errors/trainer-error-boundary.tsx';
import type { EditedStep } from '../forms/edited-step.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { FindConfigurationForm } from './find-configuration-form.tsx';
import { getScriptStepFindTarget, setScriptStepFindTarget } from './script-step-find.ts';
import { reconstructElementSearchResult, reconstructTabSearchResult } from './search-result.ts';

/** How the step finds its element, as if that had just been picked. */
function targetOfStep(step: EditedStep): SelectionTarget {
  const common = {
    availableAttrProps: {},
    listener: 'mouse-select',
    selectionType: 'element',
  };
  const { tabSelector, findOptions, selectorSearchResult } = step;
  if (tabSelector) {
    const result = selectorSearchResult ?? reconstructTabSearchResult(tabSelector, findOptions);
    return { ...common, tabSelector, findOptions, selectorSearchResult: result };
  }
  const find = isVornStepAdapter(step)
    ? getScriptStepFindTarget(step.vornStep as object)
    : { findDescriptor: step.findDescriptor, findOptions };
  const result =
    selectorSearchResult ?? reconstructElementSearchResult(find.findDescriptor, find.findOptions);
  return { ...common, ...find, selectorSearchResult: result };
}

/** The form asks for an element among those like it, all of which lie in the same shadow root. */
const insideSameHosts = (findDescriptor: AnyFind, { shadowParents }: AnyFind = {}): AnyFind =>
  shadowParents ? { ...findDescriptor, shadowParents } : findDescriptor;

/** Records a copy of the step with the new find in its place. */
const saveFindCriteria =
  (step: EditedStep, stepIndex: StepIndex, find: ConfiguredFind): Thunk<Promise<void>> =>
  async dispatch => {
    const { findOptions, selectorSearchResult, tabSelector } = find;
    const copy: EditedStep = deepCopy(step);
    const findDescriptor = find.findDescriptor && insideSameHosts(find.findDescriptor, copy.findDescriptor);
    dispatch(completeSelection());
    if (findDescriptor && isVornStepAdapter(copy)) {
      setScriptStepFindTarget(copy.vornStep as object, findDescriptor, findOptions);
      await dispatch(saveMobileStep(copy.vornStep, stepIndex));
      return;
    }
    if (findDescriptor) Object.assign(copy, { findDescriptor, findOptions, selectorSearchResult });
    else if (findOptions && isStepWithTab(copy)) Object.assign(copy, { tabSelector, findOptions });
    await dispatch(saveFindOneStep(copy, stepIndex, step as object, 'Find Criteria Form'));
  };

/** Says anew which element a saved step means, without the page at hand. */
function FindCriteriaQuickEditForm() {
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  if (!stepIndex) throw new Error('Expected flow step index to be defined');
  const step = useAppSelector(state => getStep(state, stepIndex)) as EditedStep | undefined;
  const phase = useAppSelector(state => state.selections.phase);

  const cancel = () => {
    dispatch(cancelSelection());
    dispatch(trainerNavigation(getRootPath()));
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, with the step as it is then
  useEffect(() => {
    if (step) dispatch(promptSelectionIntent(targetOfStep(step)));
    else cancel();
  }, []);
  const isAsked = useRef(false);
  // Escape ends the choice of an element, here and in the page: nothing is left to ask then.
  useEffect(() => {
    if (phase === SelectionPhase.INTENT) isAsked.current = true;
    else if (isAsked.current) dispatch(trainerNavigation(getRootPath()));
  }, [phase, dispatch]);
  return (
    <TrainerErrorBoundary escapeFunction={cancel}>
      {step && phase === SelectionPhase.INTENT ? (
        <FindConfigurationForm
          editMode={FindConfigurationEditMode.QUICK_EDIT}
          onCancel={cancel}
          onSubmit={find => dispatch(saveFindCriteria(step, stepIndex, find))}
        />
      ) : (
        <div id="find-criteria-form-loading">
          <Loading />
        </div>
      )}
    </TrainerErrorBoundary>
  );
}

export default FindCriteriaQuickEditForm;
