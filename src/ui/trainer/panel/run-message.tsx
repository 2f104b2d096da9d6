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
import { useLastFailure, useReplaySummary } from '../steps/use-step-runs.ts';
import { simplifyAutomationError } from '../toolbars/simplify-automation-error.ts';
import { MessageBar, WaitingBar } from './message-bar.tsx';

interface RunMessageProps {
  rows: readonly StepRow[];
  onClose: () => void;
}

/** What the last run or save has to say. What there is to say of a step stands in its row, as long as that is there. */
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
  if (!message || isAboutForm || isProgress) return <Summary onClose={onClose} />;
  const isOfFailure = failure?.response === response;
  const isThere = ({ step }: { step: TrainerStep }) => identityOf(step) === failure?.identity;
  // The step has been edited since, or has gone.
  if (isOfFailure && !walkSteps(flowSteps).some(isThere)) return null;
  const failed = isOfFailure && rows.find(isThere);
  // That a condition does not hold is no failure.
  const isUnmet = response.isConditional && !response.isConditionalFailure;
  const reason = tellIn(i18n.language, said ?? simplifyAutomationError(message));
  if (failed) {
    const { visibleIndex: step } = failed.humanizedStep;
    return (
      <p role={isUnmet ? 'status' : 'alert'} className="visually-hidden">
        {isUnmet
          ? reason
          : text('common:about', { what: text('trainer.run.step.failed', { step }), more: reason })}
      </p>
    );
  }
  return (
    <MessageBar level={isUnmet && level === 'error' ? 'warning' : level} onClose={onClose}>
      <p>{reason}</p>
      {appLink && <VornAppLink url={appLink} text={text('trainer.run.open')} />}
    </MessageBar>
  );
}

/** A replay that has come to its end says so once, in words. */
function Summary({ onClose }: Pick<RunMessageProps, 'onClose'>) {
  const text = useText('trainer');
  const [summary, dismiss] = useReplaySummary();
  if (!summary) return null;
  const { outcome, steps, skipped, seconds, healed, failed } = summary;
  const facts = [
    steps > 0 &&
      text('trainer.replay.steps', {
        count: steps,
        time: text('trainer.replay.seconds', { count: seconds }),
      }),
    skipped > 0 && text('trainer.replay.skipped', { count: skipped }),
    failed > 0 && text('trainer.replay.failed', { count: failed }),
    healed > 0 && text('trainer.replay.healed', { count: healed }),
  ];
  const words = facts.filter(Boolean).join(i18n.language === 'ja' ? '' : ' ');
  const title = text(outcome === 'skipped' ? 'trainer.replay.none' : `trainer.run.${outcome}`);
  // Of a single step the sign in its row says it to the eye.
  if (steps === 1 && outcome !== 'failed' && !failed && !skipped) {
    return (
      <p role="status" className="visually-hidden">
        {title}
      </p>
    );
  }
  const close = () => {
    dismiss();
    onClose();
  };
  const isGood = outcome === 'passed' && !failed;
  const level = outcome === 'failed' ? 'error' : isGood ? 'success' : 'warning';
  return (
    <MessageBar level={level} onClose={close}>
      <b>{title}</b>
      {words && <p>{words}</p>}
    </MessageBar>
  );
}
