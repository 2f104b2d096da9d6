import { useState } from 'react';
import { addAssertionStep } from '../../../trainer/store/actions/assertions.ts';
import { getAssertionCreationPath } from '../../../trainer/store/navigation.ts';
import {
  getNextStepIndex,
  isMobileTrainingSession,
  isReplayActive,
} from '../../../trainer/store/selectors.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import { BaseButton, IconButton } from '../../kit/buttons.tsx';
import { SlidingPane } from '../../kit/sliding-pane.tsx';
import { hasTrainerScreen } from '../../shell/screens.tsx';
import {
  useAppDispatch,
  useAppSelector,
  useIsEditInApp,
  useIsWalkthroughInProgress,
} from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { getReusableFlows } from '../flows/reusable-flows.ts';
import { AddStepMenu } from '../menus/add-step-menu.tsx';
import { VariablesMenu } from '../menus/variables-menu.tsx';
import styles from './action-toolbar.module.css';
import { TrainerSettingsToggles } from './trainer-settings-toggles.tsx';

const SETTINGS_HEIGHT = 40;

/** Flows hold no flows. */
const canStartFlowAtCursor = (state: RootState): boolean => getNextStepIndex(state).length === 1;

type OpenPane = 'settings' | 'variables' | 'add-step';

/** What the user adds to the test without doing it in the page. */
export function ActionToolbar() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const [pane, setPane] = useState<OpenPane>();
  const close = () => setPane(undefined);
  const isRunning = useAppSelector(isReplayActive);
  const isMobile = useAppSelector(isMobileTrainingSession);
  const isEditInApp = useIsEditInApp();
  const canStartFlow = useAppSelector(canStartFlowAtCursor) && !isRunning;
  const hasVariables = useAppSelector(({ variables }) => Object.keys(variables.present.variables).length > 0);
  const flowLength = useAppSelector(getReusableFlows).length;
  const useVariableActive = !isRunning && hasVariables;

  return (
    <>
      <SlidingPane
        open={pane === 'settings'}
        title={text('trainer.settings')}
        onClose={close}
        type="bottom"
        size={SETTINGS_HEIGHT}
      >
        <TrainerSettingsToggles />
      </SlidingPane>
      <VariablesMenu
        show={pane === 'variables'}
        handleClose={close}
        disableEdit={isRunning}
        useVariableActive={useVariableActive}
      />
      {pane === 'add-step' && (
        <AddStepMenu
          show
          handleClose={close}
          disableEdit={isRunning}
          editInApp={isEditInApp}
          useVariableActive={useVariableActive}
          startFlowActive={canStartFlow}
          insertFlowActive={canStartFlow}
          flowLength={flowLength}
        />
      )}
      <div className={styles.bar}>
        <ActionToolbarMainOptions
          assertionDisabled={isEditInApp || isRunning}
          onAddAssertion={() => dispatch(addAssertionStep())}
          triggerAddStepMenu={() => setPane('add-step')}
          triggerVariableMenu={() => setPane('variables')}
        />
        {!isEditInApp && !isMobile && (
          <span className={styles.settings}>
            <IconButton
              iconName="tune"
              tooltip={text('trainer.settings')}
              tooltipPlacement="top"
              data={{ testid: 'more-actions-button' }}
              onClick={() => setPane('settings')}
            />
          </span>
        )}
      </div>
    </>
  );
}

interface ActionToolbarMainOptionsProps {
  assertionDisabled: boolean;
  onAddAssertion: () => void;
  triggerAddStepMenu: () => void;
  triggerVariableMenu: () => void;
}

function ActionToolbarMainOptions({
  assertionDisabled,
  onAddAssertion,
  triggerAddStepMenu,
  triggerVariableMenu,
}: ActionToolbarMainOptionsProps) {
  const text = useText('trainer');
  // The tour says by itself what the buttons are for.
  const isInTour = useIsWalkthroughInProgress();
  const common = {
    variant: 'text',
    color: 'neutral',
    tooltipPlacement: 'top',
    className: styles.action ?? '',
  } as const;
  return (
    <>
      <BaseButton
        {...common}
        startIcon="variable"
        label={text('trainer.toolbar.variables')}
        tooltip={text('trainer.add.variables')}
        data={{ testid: 'toolbar-variables-button' }}
        onClick={triggerVariableMenu}
      />
      <BaseButton
        {...common}
        startIcon="add"
        label={text('trainer.toolbar.add')}
        tooltip={isInTour ? undefined : text('trainer.add')}
        data={{ testid: 'toolbar-add-step-button', 'pendo-id': 'trainer-toolbar-add-step-button' }}
        onClick={triggerAddStepMenu}
      />
      {hasTrainerScreen(getAssertionCreationPath()) && (
        <BaseButton
          {...common}
          startIcon="check_circle_outline"
          label={text('trainer.toolbar.assert')}
          disabled={assertionDisabled}
          tooltip={isInTour ? undefined : text('trainer.add.recommended.assert')}
          data={{ testid: 'toolbar-assertion-button', 'pendo-id': 'trainer-toolbar-add-assertion-button' }}
          onClick={onAddAssertion}
        />
      )}
    </>
  );
}
