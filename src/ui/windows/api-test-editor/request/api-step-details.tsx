/*
 * Lays out the selected step in two columns: request and variables in one, answer and checks in
 * the other. The selection supplies the indexes that the cards work with, and the result of the
 * run goes to the answer and the validation alike. Picking a value in the answer is handled by a
 * callback made here, which links the two cards of the second column. Without a selected step only
 * a hint is shown.
 */
import type {
  ApiTestError,
  SelectedStep,
  StepExecutionResult,
} from '../../../../api-tests/document/types.ts';
import type { RunTarget } from '../../../../api-tests/editor-window/contract.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { VariableContext } from '../../../variables/variable-autocomplete.tsx';
import { ApiResponseResultsCard } from '../results/api-response-results-card.tsx';
import { ApiValidationCard } from '../validation/api-validation-card.tsx';
import { usePickValue } from '../validation/use-pick-value.ts';
import { VariablesAccordion } from '../variables/variables-accordion.tsx';
import { ApiRequestCard } from './api-request-card.tsx';
import styles from './api-step-details.module.css';

interface ApiStepDetailsProps {
  apiStepExecutionResult: StepExecutionResult | undefined;
  apiTestError: ApiTestError | undefined;
  /**
   * Together with a missing result this means that the answer is awaited; once the result is
   * there, the waiting state ends even if the test still runs.
   */
  testIsRunning: boolean;
  /**
   * Runs what the target names; the request card always passes this one step.
   */
  runTest: (target: RunTarget) => void;
  selectedStep: SelectedStep;
  /** Offered while typing, everywhere inside. */
  variableNames: readonly string[];
}

/** The request, and beside it, or under it where there is no room, its answer and what is checked of it. */
export function ApiStepDetails({
  apiStepExecutionResult,
  apiTestError,
  testIsRunning,
  runTest,
  selectedStep,
  variableNames,
}: ApiStepDetailsProps) {
  const text = useText('apiTestEditor');
  // Hooks have to run in the same order on each render, so usePickValue can't wait until after the
  // early return. With no step selected it gets -1 for both indexes, which match no position.
  const position = selectedStep.stepSelected ? selectedStep : { flowIndex: -1, stepIndex: -1 };
  const pick = usePickValue(position.flowIndex, position.stepIndex, apiStepExecutionResult);
  if (!selectedStep.stepSelected) {
    return <p className={styles.none}>{text('step.details.no.step.selected')}</p>;
  }
  // Past the check above, the type guarantees that both indexes exist.
  const { flowIndex, stepIndex } = selectedStep;
  return (
    <VariableContext value={variableNames}>
      <section aria-label={text('step.details')} className={styles.details}>
        <div className={styles.column}>
          <ApiRequestCard
            {...{ apiStepExecutionResult, flowIndex, stepIndex, testIsRunning }}
            runStep={() => runTest({ flowIndex, stepIndex })}
          />
          <VariablesAccordion selectedStep={selectedStep} />
        </div>
        <div className={styles.column}>
          <ApiResponseResultsCard
            apiStepExecutionResult={apiStepExecutionResult}
            apiTestError={apiTestError}
            onPick={pick}
            isWaiting={testIsRunning && !apiStepExecutionResult}
          />
          <ApiValidationCard {...{ apiStepExecutionResult, flowIndex, stepIndex }} />
        </div>
      </section>
    </VariableContext>
  );
}
