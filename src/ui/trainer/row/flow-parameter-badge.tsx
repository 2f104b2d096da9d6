/*
 * Shows a badge on a step that executes a flow, with a tooltip that lists the value of each
 * declared parameter for this use of the flow.
 */
import type { ExecuteFlowStep } from '../../../model/steps/index.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { Badge, ParameterLines } from './badge.tsx';

interface FlowParameterBadgeProps {
  step: ExecuteFlowStep;
  onClick?: (() => void) | undefined;
}

/** With which values a test uses a flow. */
export function FlowParameterBadge({ step, onClick }: FlowParameterBadgeProps) {
  const text = useText('common');
  const declared = step.flow?.parameters ?? [];
  if (!declared.length) return null;
  const given = step.flowConfiguration?.parameters ?? {};
  // Own keys are tested and not values, so a given null still wins over the default: with { name:
  // null } the tooltip reads "name = undefined" even if the default is "Ada".
  const parameters = declared
    .map(({ name, default_value }): [string, unknown] => [
      name,
      Object.hasOwn(given, name) ? given[name] : default_value,
    ])
    .sort(([a], [b]) => a.localeCompare(b));
  return (
    <Badge onClick={onClick} tooltip={<ParameterLines parameters={parameters} />}>
      {text('flow.parameters')}
    </Badge>
  );
}
