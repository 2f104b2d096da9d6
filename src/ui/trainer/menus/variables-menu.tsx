import type { Thunk } from '../../../trainer/store/action.ts';
import { showVariablesView } from '../../../trainer/store/actions/secondary-windows.ts';
import { addUseVariableStep } from '../../../trainer/store/actions/use-variables.ts';
import { addCreateVariableStep } from '../../../trainer/store/actions/variables.ts';
import {
  getUseVariablePath,
  getVariablesCreationPath,
  getVariablesViewInProgressPath,
} from '../../../trainer/store/navigation.ts';
import { isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { Icon } from '../../kit/icon.tsx';
import { SlidingPane } from '../../kit/sliding-pane.tsx';
import { hasTrainerScreen } from '../../shell/screens.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { RichText } from '../../shell/texts/rich-text.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { HelpDocsLink } from '../forms/help-docs-link.tsx';
import { panePlacement } from './pane-placement.ts';
import styles from './variables-menu.module.css';

interface VariablesMenuOptionsProps {
  /** A replay runs. */
  disableEdit: boolean;
  useVariableActive: boolean;
}

interface VariablesMenuProps extends VariablesMenuOptionsProps {
  show: boolean;
  handleClose: () => void;
}

export function VariablesMenu({ show, handleClose, ...options }: VariablesMenuProps) {
  const text = useText('trainer');
  const isMobile = useAppSelector(isMobileTrainingSession);
  const title = (
    <span className={styles.title}>
      <h2>{text('trainer.variables')}</h2>
      <HelpDocsLink slug="adding-variables">
        <Icon
          name="help_outline"
          size="sm"
          ariaLabel={text('trainer.variables.tooltip')}
          tooltip={text('trainer.variables.tooltip')}
          tooltipPlacement={isMobile ? 'bottom' : 'top'}
        />
      </HelpDocsLink>
    </span>
  );
  return (
    <SlidingPane
      open={show}
      title={title}
      onClose={handleClose}
      {...panePlacement(isMobile, { mobile: 33, browser: 40 })}
    >
      <VariablesMenuOptions {...options} />
    </SlidingPane>
  );
}

interface Row {
  key: string;
  icon: string;
  isShown: boolean;
  action: () => Thunk;
  testId?: string;
}

function VariablesMenuOptions({ disableEdit, useVariableActive }: VariablesMenuOptionsProps) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const rows: Row[] = [
    {
      key: 'trainer.variables.manage',
      icon: 'edit',
      isShown: !disableEdit && hasTrainerScreen(getVariablesViewInProgressPath()),
      action: showVariablesView,
    },
    {
      key: 'trainer.variables.create',
      icon: 'add',
      isShown: !disableEdit && hasTrainerScreen(getVariablesCreationPath()),
      action: addCreateVariableStep,
      testId: 'variable-create-button',
    },
    {
      key: 'trainer.variables.use',
      icon: 'list-alt',
      isShown: useVariableActive && hasTrainerScreen(getUseVariablePath()),
      action: addUseVariableStep,
      testId: 'variable-use-button',
    },
  ];
  return (
    <div className={styles.rows}>
      {rows
        .filter(({ isShown }) => isShown)
        .map(({ key, icon, action, testId }) => (
          <button
            key={key}
            type="button"
            className={styles.row}
            data-testid={testId}
            onClick={() => dispatch(action())}
          >
            <Icon name={icon} ariaLabel="" />
            <span>
              <RichText namespace="trainer" textKey={key} />
            </span>
          </button>
        ))}
      {disableEdit && !useVariableActive && (
        <p className={styles.none}>{text('trainer.variables.running')}</p>
      )}
    </div>
  );
}
