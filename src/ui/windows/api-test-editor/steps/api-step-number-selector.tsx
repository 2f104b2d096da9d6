import type { StepLocation } from '../../../../api-tests/document/types.ts';
import { CheckboxInput } from '../../../kit/toggles.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { useApiTestEditor } from '../document/contexts.ts';
import { useEditorDocument } from '../document/use-document.ts';
import { toggleStep } from './multi-selection.ts';
import styles from './step-list.module.css';

interface ApiStepNumberSelectorProps {
  stepLocation: StepLocation;
  stepNumber: string;
}

/** The step's number, and in its place the box that selects it while the pointer or the keyboard is there. */
export function ApiStepNumberSelector({ stepLocation, stepNumber }: ApiStepNumberSelectorProps) {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const { multiselectedSteps, setMultiselectedSteps } = useApiTestEditor();
  return (
    <div className={styles.gutter}>
      <span className={styles.number}>{stepNumber}</span>
      <CheckboxInput
        className={styles.select}
        ariaLabel={text('select.step.number', { stepNumber })}
        checked={multiselectedSteps.selectedSteps.some(({ stepId }) => stepId === stepLocation.stepId)}
        // The change of a checkbox does not tell which keys are held.
        onClick={event => {
          event.stopPropagation();
          setMultiselectedSteps(toggleStep(multiselectedSteps, stepLocation, event.shiftKey, store.document));
        }}
      />
    </div>
  );
}
