import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { escapeZerezuzezoString } from '../../../model/page/index.ts';
import { isStepWithReusableFlow, stepDescription } from '../../../model/steps/index.ts';
import { isReplayActive } from '../../../trainer/store/selectors.ts';
import {
  saveStepDescription,
  toggleFlow,
  toggleStepExpansion,
} from '../../../trainer/store/slices/recording-state/actions.ts';
import { classNames } from '../../kit/attributes.ts';
import { Icon } from '../../kit/icon.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { getEchoStepDisplay } from '../echo/echo-display.tsx';
import { StepDescriptionEditor } from '../row/step-description-editor.tsx';
import { useTabIndex } from '../row/tab-stops.ts';
import { useSearchMarks } from '../search/use-search-marks.ts';
import { Sentence } from './sentence.tsx';
import type { StepRow } from './step-rows.ts';
import styles from './step-summary.module.css';
import { descriptionIn, useLanguage } from './use-step-words.ts';

interface StepSummaryProps {
  row: StepRow;
  /** The user writes other words for it. */
  isDescribed: boolean;
  onDescribed: () => void;
}

/** What a row says. */
export function StepSummary({ row, isDescribed, onDescribed }: StepSummaryProps) {
  const { step, stepIndex, humanizedStep, kind } = row;
  const dispatch = useAppDispatch();
  const isRunning = useAppSelector(isReplayActive);
  const tabIndex = useTabIndex();
  const text = useText('trainer');
  const language = useLanguage();
  const summary = useRef<HTMLButtonElement>(null);
  const height = useRef(0);
  useSearchMarks(summary);
  // Only now that its place is taken: to measure each row that scrolls into sight would double what scrolling costs.
  if (isDescribed && summary.current) height.current = summary.current.offsetHeight;

  const endDescription = () => {
    // A key has ended it, not a click elsewhere: the keyboard goes on from here.
    const hasFocus = document.activeElement instanceof HTMLTextAreaElement;
    flushSync(onDescribed);
    if (hasFocus) summary.current?.focus();
  };

  const flowNameOf = useFlowNames();
  const words = kind === 'start_flow' ? flowNameOf(row) : descriptionIn(language, humanizedStep);
  if (isDescribed) {
    return (
      <StepDescriptionEditor
        currentStepDescription={words}
        summaryHeight={height.current}
        note={kind === 'start_flow' ? text('trainer.flow.shared') : undefined}
        cancelForm={endDescription}
        handleSubmit={({ stepDescription: given }) => {
          endDescription();
          const description = escapeZerezuzezoString(given.trim());
          if (given.trim() !== words) dispatch(saveStepDescription(description, stepIndex));
        }}
      />
    );
  }

  const echo = getEchoStepDisplay(step, words);
  const isFlow = kind === 'start_flow';
  const isOpen = isFlow ? !humanizedStep.collapsed : humanizedStep.isExpanded;
  return (
    <button
      ref={summary}
      type="button"
      tabIndex={tabIndex}
      aria-expanded={isOpen}
      aria-description={step.disabled ? text('trainer.step.disabled') : undefined}
      className={classNames(styles.sentence, step.disabled && styles.disabled, echo?.headingClassName)}
      onClick={() =>
        dispatch(isFlow ? toggleFlow(stepIndex, isOpen, isRunning) : toggleStepExpansion(stepIndex))
      }
    >
      {isFlow ? (
        <>
          <Icon name={isOpen ? 'expandMore' : 'caret-right'} size="xs" ariaLabel="" />
          <b>{words}</b>
        </>
      ) : echo && echo.echoStepType !== 'standard' ? (
        echo.updatedDescription
      ) : (
        <span className={isOpen ? undefined : styles.short}>
          <Sentence
            sentence={humanizedStep.said}
            description={humanizedStep.userDescription && words}
            language={language}
          />
        </span>
      )}
    </button>
  );
}

/** The flow's own name says it better than the sentence about its start. Of a deleted one the test knows only an id. */
export function useFlowNames(): (row: StepRow) => string {
  const text = useText('trainer');
  return ({ step, humanizedStep }) => {
    const flow = isStepWithReusableFlow(step) ? step.flow : undefined;
    const name = flow ? flow.description : text('trainer.flow.deleted');
    const isDescribed = Boolean(humanizedStep.userDescription);
    return (!isDescribed && name) || (stepDescription(humanizedStep) ?? '');
  };
}
