/*
 * Draws what a step's row contains: the number with its select box, a button with the name and the
 * run state, and the tools to duplicate and delete. It changes nothing itself; clicks and keys go
 * to the handlers passed in. StepState turns the run data into an icon and a text, and falls back
 * to a neutral text where there is no status.
 */
import type { KeyboardEvent, MouseEvent, ReactNode } from 'react';
import type { StepExecutionResult, StepLocation } from '../../../../api-tests/document/types.ts';
import { classNames } from '../../../kit/attributes.ts';
import { IconButton } from '../../../kit/buttons.tsx';
import { Icon } from '../../../kit/icon.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import type { StepTurn } from '../running/run-state.ts';
import { ApiStepNumberSelector } from './api-step-number-selector.tsx';
import styles from './step-list.module.css';
import { getRunStatusDisplay, getStepExecutionStatus, type StepStatus } from './step-status.ts';

interface ApiStepTitleProps {
  execution: StepExecutionResult | undefined;
  /** The step's checks as they are now. */
  checks: string;
  turn: StepTurn | undefined;
  name: string;
  isSelected: boolean;
  stepLocation: StepLocation;
  stepNumber: string;
  /**
   * Put on the button as data-row, so that the element of a given row can be found in the page.
   */
  rowKey: string;
  handleClick: () => void;
  handleDelete: (event: MouseEvent) => void;
  handleDuplicate: (event: MouseEvent) => void;
  onKeyDown?: (event: KeyboardEvent) => void;
}

export function ApiStepTitle({
  execution,
  checks,
  turn,
  name,
  isSelected,
  stepLocation,
  stepNumber,
  rowKey,
  handleClick,
  handleDelete,
  handleDuplicate,
  onKeyDown,
}: ApiStepTitleProps) {
  const text = useText('apiTestEditor');
  return (
    <>
      <ApiStepNumberSelector stepLocation={stepLocation} stepNumber={stepNumber} />
      <button
        type="button"
        className={styles.step}
        aria-current={isSelected ? 'step' : undefined}
        data-row={rowKey}
        onClick={handleClick}
        onKeyDown={onKeyDown}
      >
        <span className={styles.name}>{name || text('step.unnamed')}</span>
        <StepState {...{ execution, checks, turn }} />
      </button>
      <div className={styles.tools}>
        <IconButton
          iconName="clone"
          size="sm"
          ariaLabel={text('apiTestStepTitle.duplicate.step')}
          tooltip={text('apiTestStepTitle.duplicate.step')}
          onClick={handleDuplicate}
        />
        <IconButton
          iconName="delete"
          size="sm"
          ariaLabel={text('apiTestStepTitle.delete.step')}
          tooltip={text('apiTestStepTitle.delete.step')}
          onClick={handleDelete}
        />
      </div>
    </>
  );
}

function StepState({
  execution,
  checks,
  turn,
}: Pick<ApiStepTitleProps, 'execution' | 'checks' | 'turn'>): ReactNode {
  const text = useText('apiTestEditor');
  // The turn in a run comes before the stored result, so an earlier outcome is not shown while the
  // step has a turn. Without a turn the status is worked out from the result and the step's
  // present checks.
  const state: StepStatus | undefined = turn
    ? { status: turn }
    : getStepExecutionStatus(execution, text, checks);
  if (!state) return <span className={styles.state}>{text('step.status.none')}</span>;
  // Relies on getRunStatusDisplay having an entry for each status that can arrive here, the values
  // of a turn included.
  const { icon, style, spin } = getRunStatusDisplay(state.status)!;
  // Present only with a failure detail. It is then added to the visible text and also becomes the
  // tooltip.
  const reason = state.failureDetail?.reason;
  const status = text(`step.status.${state.status}`, { code: state.code, names: state.names });
  // Without a reason, the tooltip repeats the status text only if that text has names in it;
  // otherwise there is no tooltip.
  return (
    <span className={classNames(styles.state, styles[style])} title={reason ?? (state.names && status)}>
      <Icon name={icon} size="xs" ariaLabel="" spin={spin} />
      <span>{reason ? text('step.status.reason', { status, reason }) : status}</span>
    </span>
  );
}
