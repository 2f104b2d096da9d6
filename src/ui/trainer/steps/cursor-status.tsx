/*
 * Puts the place of the cursor into words for screen readers, in an element that is not visible.
 * It combines whether steps are being recorded with the row that comes next.
 */
import { isReplayActive } from '../../../trainer/store/selectors.ts';
import { useAppSelector, useIsRecordingSteps } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { openingStepAhead } from './cursor-row.tsx';
import type { StepRow } from './step-rows.ts';
import { useFlowNames } from './step-summary.tsx';
import { descriptionIn, useLanguage } from './use-step-words.ts';

/** For who hears where the arrow keys have brought the cursor. A run speaks for itself. */
export function CursorStatus({ rows }: { rows: readonly StepRow[] }) {
  const text = useText('trainer');
  const isRunning = useAppSelector(isReplayActive);
  const isRecording = useIsRecordingSteps();
  const opening = useAppSelector(openingStepAhead);
  // No row with the cursor above it means that the cursor stands at the end of the list.
  const next = rows.find(({ cursor }) => cursor === 'above');
  const place = !next ? 'end' : next.kind === 'end_flow' ? 'end.flow' : 'before';
  const language = useLanguage();
  const flowNameOf = useFlowNames();
  const nameOf = (row: StepRow) =>
    row.kind === 'test_step' ? descriptionIn(language, row.humanizedStep) : flowNameOf(row);
  const values = next && { step: next.humanizedStep.visibleIndex, name: nameOf(next) };
  // The span stays while a run is active and only its text goes, since a live region announces
  // changes of its content.
  return (
    <span className="visually-hidden" role="status">
      {!isRunning &&
        text('common:about', {
          what: text(isRecording && !opening ? 'trainer.cursor.recording' : 'trainer.cursor.off'),
          more: text(`trainer.cursor.${place}`, values),
        })}
    </span>
  );
}
