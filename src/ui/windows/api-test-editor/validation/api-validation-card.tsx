/*
 * Wraps the validation tabs of one step in an expandable card with a translated heading, and hands
 * its props through unchanged, so a missing readOnly falls back to the default that the tabs set
 * themselves.
 */
import type { StepExecutionResult } from '../../../../api-tests/document/types.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { ExpandableCard } from '../../frame/expandable-card.tsx';
import { ApiValidationTabs } from './api-validation-tabs.tsx';

interface ApiValidationCardProps {
  apiStepExecutionResult: StepExecutionResult | undefined;
  flowIndex: number;
  stepIndex: number;
  readOnly?: boolean;
}

export function ApiValidationCard(props: ApiValidationCardProps) {
  const text = useText('apiTestEditor');
  return (
    <ExpandableCard
      renderTitle={() => <h2>{text('apiTestValidation.validation.and.variable.assignment')}</h2>}
      content={<ApiValidationTabs {...props} />}
    />
  );
}
