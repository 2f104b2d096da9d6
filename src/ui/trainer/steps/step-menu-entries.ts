import { isMobileFindElementDescriptor, say } from '../../../model/page/index.ts';
import {
  indexLessThan,
  isStepWithFind,
  isStepWithReusableFlow,
  StepType,
  type TrainerStep,
} from '../../../model/steps/index.ts';
import { isVornStepAdapter } from '../../../model/steps/script/index.ts';
import { createAssertionAgainstFindDescriptor } from '../../../trainer/store/actions/assertions.ts';
import { editEmailSelector } from '../../../trainer/store/actions/emails.ts';
import { openStepAnnotationsForm } from '../../../trainer/store/actions/step-list.ts';
import { told } from '../../../trainer/store/replay-response.ts';
import { highlightElementInPage, playStep, playThroughStep } from '../../../trainer/store/requests/replay.ts';
import { isMobileTrainingSession, isReplayActive } from '../../../trainer/store/selectors.ts';
import {
  deleteFlow,
  deleteStep,
  disableFlowItem,
  duplicateFlowItem,
  enableFlowItem,
} from '../../../trainer/store/slices/recording-state/actions.ts';
import { setReplayResponseFromPopup } from '../../../trainer/store/slices/replay.ts';
import type { DropdownItem } from '../../kit/types.ts';
import { useAppDispatch, useAppSelector, useIsEditInApp, useNextStepIndex } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import type { StepMenuRequest } from './step-menu.tsx';
import { useEditStep } from './use-edit-step.ts';

const notInPages = ['email', 'cookie', 'location'];

/** Steps of apps have their element in a record of their own. */
const hasVisibleElement = (step: TrainerStep, findType: string): boolean =>
  isVornStepAdapter(step)
    ? isMobileFindElementDescriptor((step.vornStep.descriptor as { find?: unknown }).find)
    : isStepWithFind(step) && !notInPages.includes(findType);

/** What can be done with a step. While a test runs, its steps can only be looked at. */
export function useStepMenuEntries({
  row,
  onDescribe,
}: Pick<StepMenuRequest, 'row' | 'onDescribe'>): DropdownItem[] {
  const { step, stepIndex, humanizedStep } = row;
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const isRunning = useAppSelector(isReplayActive);
  const isSearching = useAppSelector(state => state.replay.searchingForElement);
  const isEditInApp = useIsEditInApp();
  const isMobile = useAppSelector(isMobileTrainingSession);
  const isFlow = isStepWithReusableFlow(step);
  const isAhead = indexLessThan(useNextStepIndex(), stepIndex);
  const edit = useEditStep(row);
  const { findDescriptor } = step as { findDescriptor?: { type?: string } };
  const findType = findDescriptor?.type ?? '';

  const entry = (key: string, entry: Partial<Extract<DropdownItem, { label: unknown }>>) => ({
    key,
    label: text(`trainer.step.${key}`),
    disabled: isRunning,
    ...entry,
  });
  const dissolve = () => {
    dispatch(deleteStep(stepIndex));
    if (!isFlow || String(step.iterationConfig?.iteration_value ?? 1) === '1') return;
    const said = say`The flow could run several times. Its steps run once now.`;
    dispatch(setReplayResponseFromPopup({ level: 'warning', ...told(said) }));
  };
  const when = (isOffered: unknown, ...entries: DropdownItem[]) => (isOffered ? entries : []);

  return [
    ...(edit ? [entry('edit', { icon: 'edit', onClick: edit })] : []),
    // The form of a check has what is expected of the mail, not which mail it is.
    ...when(
      step.stepType === StepType.ASSERTION && findType === 'email',
      entry('mail', { icon: 'mail', onClick: () => dispatch(editEmailSelector(stepIndex, step)) }),
    ),
    entry(isFlow ? 'rename' : 'describe', { icon: 'text_field', onClick: onDescribe }),
    // No save could keep a note on a flow, or that the test leaves the flow out.
    ...when(
      !isFlow,
      entry('annotate', {
        icon: 'note',
        onClick: () => dispatch(openStepAnnotationsForm(stepIndex, humanizedStep.step)),
      }),
    ),
    ...when(
      !isEditInApp,
      { key: 'line-run', divider: true },
      isAhead
        ? entry('play', { icon: 'play', onClick: () => dispatch(playThroughStep(stepIndex)) })
        : entry('play.one', { icon: 'play', onClick: () => dispatch(playStep(stepIndex)) }),
      ...when(
        hasVisibleElement(step, findType),
        entry('highlight', {
          label: text(isMobile ? 'trainer.step.highlight.device' : 'trainer.step.highlight'),
          icon: 'target',
          disabled: isRunning || isSearching,
          onClick: () => dispatch(highlightElementInPage(stepIndex)),
        }),
      ),
    ),
    { key: 'line-edit', divider: true },
    ...when(
      isStepWithFind(step) && findType && !['cookie', 'location'].includes(findType),
      entry('check', {
        icon: 'assertion',
        onClick: () => dispatch(createAssertionAgainstFindDescriptor(findDescriptor)),
      }),
    ),
    ...when(
      step.options?.duplicateStepEnabled !== false,
      entry('duplicate', { icon: 'copy', onClick: () => dispatch(duplicateFlowItem(stepIndex)) }),
    ),
    ...when(
      !isFlow,
      step.disabled
        ? entry('enable', { icon: 'visibility', onClick: () => dispatch(enableFlowItem(stepIndex)) })
        : entry('disable', { icon: 'visibility_off', onClick: () => dispatch(disableFlowItem(stepIndex)) }),
    ),
    ...when(
      isFlow,
      entry('dissolve', { icon: 'flow', onClick: dissolve }),
      entry('remove.flow', { icon: 'delete', danger: true, onClick: () => dispatch(deleteFlow(stepIndex)) }),
    ),
    ...when(
      !isFlow,
      entry('delete', { icon: 'delete', danger: true, onClick: () => dispatch(deleteStep(stepIndex)) }),
    ),
  ];
}
