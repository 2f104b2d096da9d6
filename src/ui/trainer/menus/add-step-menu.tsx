import { useState } from 'react';
import { isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { classNames } from '../../kit/attributes.ts';
import { PrimaryButton } from '../../kit/buttons.tsx';
import { EmptyStatePanel } from '../../kit/empty-states.tsx';
import { SlidingPane } from '../../kit/sliding-pane.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { ImportFlowPanelContainer } from '../flows/import-flow-panel.tsx';
import { HelpDocsLink } from '../forms/help-docs-link.tsx';
import { useMissingList } from '../forms/use-missing-list.ts';
import { createFlowToName } from '../steps/new-flow.ts';
import styles from './add-step-menu.module.css';
import { AllStepsList } from './all-steps-list.tsx';
import { panePlacement } from './pane-placement.ts';
import type { AddStepFlags } from './step-catalogue.ts';

interface AddStepMenuProps extends Partial<Omit<AddStepFlags, 'findsByLooks'>> {
  show: boolean;
  handleClose: () => void;
  /** How many reusable flows there are. */
  flowLength: number;
}

/** The catalogue of steps that are added without doing them in the page, and the workspace's flows. */
export function AddStepMenu({
  show,
  handleClose,
  flowLength,
  disableEdit = false,
  editInApp = false,
  useVariableActive = false,
  startFlowActive = false,
  insertFlowActive = false,
}: AddStepMenuProps) {
  const text = useText('trainer');
  const isMobile = useAppSelector(isMobileTrainingSession);
  const isMissing = useMissingList('flows') !== undefined;
  const [flowsTabChosen, setFlowsTabChosen] = useState(false);
  const showsFlows = flowsTabChosen && insertFlowActive && startFlowActive;

  const tab = (isFlows: boolean, label: string, testId: string) => (
    <button
      type="button"
      aria-pressed={showsFlows === isFlows}
      data-testid={testId}
      className={classNames(styles.tab, showsFlows === isFlows && styles.active)}
      onClick={() => setFlowsTabChosen(isFlows)}
    >
      {text(label)}
    </button>
  );
  return (
    <SlidingPane
      open={show}
      title={text('trainer.add.heading')}
      onClose={handleClose}
      {...panePlacement(isMobile, { mobile: 45, browser: 92 })}
    >
      <div className={styles.tabs}>
        {tab(false, 'trainer.add.tab.all', 'all-steps-toggle')}
        {tab(true, 'trainer.add.flows', 'flows-toggle')}
      </div>
      {!showsFlows ? (
        <AllStepsList
          {...{ disableEdit, editInApp, handleClose, insertFlowActive, startFlowActive, useVariableActive }}
          showImportFlows={() => setFlowsTabChosen(true)}
        />
      ) : flowLength > 0 || isMissing ? (
        <ImportFlowPanelContainer isWithinMyFlowsMenu handleCloseAddStepMenu={handleClose} />
      ) : (
        <div className={styles.noFlows}>
          <NoFlows disabled={disableEdit || !startFlowActive} handleClose={handleClose} />
        </div>
      )}
    </SlidingPane>
  );
}

function NoFlows({ disabled, handleClose }: { disabled: boolean; handleClose: () => void }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  return (
    <EmptyStatePanel
      title={text('flows.zero.state.create.first.flow')}
      description={text('flows.zero.state.description')}
      footer={
        <HelpDocsLink slug="using-reusable-flows-in-the-trainer" className="learn-more-link--left_aligned" />
      }
      primaryAction={
        <PrimaryButton
          label={text('flows.zero.state.record.new.flow')}
          disabled={disabled}
          onClick={() => {
            handleClose();
            dispatch(createFlowToName());
          }}
        />
      }
    />
  );
}
