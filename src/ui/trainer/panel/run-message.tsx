import type { TrainerStep } from '../../../model/steps/index.ts';
import type { ReplayResponse } from '../../../trainer/store/replay-response.ts';
import { getFlowSteps, getPresentRecordingState } from '../../../trainer/store/selectors.ts';
import { walkSteps } from '../../../trainer/store/slices/recording-state/selection.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { i18n } from '../../shell/texts/i18n.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { VornAppLink } from '../forms/vorn-app-link.tsx';
import { tellIn } from '../steps/sentence-language.ts';
import { identityOf } from '../steps/step-identity.ts';
import type { StepRow } from '../steps/step-rows.ts';
import { useLastFailure } from '../steps/step-runs.ts';
import { simplifyAutomationError } from '../toolbars/simplify-automation-error.ts';
import { MessageBar, WaitingBar } from './message-bar.tsx';

interface RunMessageProps {
  rows: readonly StepRow[];
  onClose: () => void;
}

/** What the last step, run or save has to say. */
export function RunMessage({ rows, onClose }: RunMessageProps) {
  const text = useText('trainer');
  const response: ReplayResponse = useAppSelector(state => state.replay.replayResponse);
  const failure = useLastFailure();
  const flowSteps = useAppSelector(getFlowSteps);
  const isSaving = useAppSelector(state => getPresentRecordingState(state).saveInProgress);
  const isSearching = useAppSelector(state => state.replay.searchingForElement);
  const { level, message, said, appLink, isAboutForm } = response;
  if (isSearching) return <WaitingBar>{text('trainer.run.searching')}</WaitingBar>;
  // The line beside the buttons says it, and nothing moves.
  const isProgress = isSaving && level === 'warning';
  if (!message || isAboutForm || isProgress) return null;
  const isOfFailure = failure?.response === response;
  const isThere = ({ step }: { step: TrainerStep }) => identityOf(step) === failure?.identity;
  // The step has been edited since, or has gone.
  if (isOfFailure && !walkSteps(flowSteps).some(isThere)) return null;
  const failed = isOfFailure && rows.find(isThere);
  // That a condition does not hold is no failure.
  const isUnmet = response.isConditional && !response.isConditionalFailure;
  return (
    <MessageBar level={isUnmet && level === 'error' ? 'warning' : level} onClose={onClose}>
      {failed && <b>{text('trainer.run.step.failed', { step: failed.humanizedStep.visibleIndex })}</b>}
      <p>{tellIn(i18n.language, said ?? simplifyAutomationError(message))}</p>
      {appLink && <VornAppLink url={appLink} text={text('trainer.run.open')} />}
    </MessageBar>
  );
}
