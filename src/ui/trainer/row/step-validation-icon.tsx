/*
 * Draws a warning icon for a step with validation entries and nothing for one without. The
 * findings, put into words once, serve both as the icon's label, joined by spaces, and as the
 * lines of its tooltip.
 */
import type { StepValidationEntry } from '../../../model/steps/index.ts';
import { Icon } from '../../kit/icon.tsx';
import { useStepWords } from '../steps/use-step-words.ts';
import styles from './row.module.css';

/** Says why the test can't be saved with the step as it is. */
export function StepValidationIcon({ validation }: { validation?: readonly StepValidationEntry[] }) {
  const inWords = useStepWords();
  if (!validation?.length) return null;
  const findings = validation.map(({ said }) => inWords(said));
  return (
    <Icon
      name="error_outline"
      size="sm"
      ariaLabel={findings.join(' ')}
      iconClassName={`step-validation-icon ${styles.warning}`}
      tooltipPlacement="right"
      tooltip={findings.map(finding => <div key={finding}>{finding}</div>)}
    />
  );
}
