/*
 * Shows a badge on a step that runs a snippet, with its parameters in the tooltip. It turns into a
 * warning when the snippet has no parameter declaration at all or when some values are not set,
 * and it is left out when the declaration is empty.
 */
import {
  getResolvedSnippetParameters,
  getStepSnippetParametersForStep,
  type StepWithSnippet,
} from '../../../model/steps/index.ts';
import { trackSegmentEvent } from '../../../trainer/store/action.ts';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { Badge, ParameterLines } from './badge.tsx';

interface SnippetParameterBadgeProps {
  step: StepWithSnippet;
  handleClick?: () => void;
}

/** With which values a step runs its snippet. */
export function SnippetParameterBadge({ step, handleClick }: SnippetParameterBadgeProps) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  // Without handleClick the onClick stays undefined, which makes Badge draw a span instead of a
  // button.
  const common = {
    className: 'snippet-parameter-badge',
    onClick:
      handleClick &&
      (() => {
        handleClick();
        dispatch(trackSegmentEvent('Desktop App Snippet Parameter Badge Clicked'));
      }),
  };

  const declared = getStepSnippetParametersForStep(step);
  // A missing declaration and an empty one differ: the first gets the legacy warning, the second
  // has nothing to show and returns null below.
  if (!declared) {
    return (
      <Badge {...common} isWarning icon="warning" tooltip={text('snippet.parameter.badge.legacy.tooltip')}>
        {text('unparameterized.snippet')}
      </Badge>
    );
  }
  if (!declared.length) return null;

  const values = getResolvedSnippetParameters(step) ?? {};
  // Keys of an object are unique, so the comparison needs no case for equal names.
  const parameters = Object.entries(values).sort(([a], [b]) => (a < b ? -1 : 1));
  // Only undefined counts as not set. For { a: undefined, b: 1 } the count is 1, and the badge
  // becomes a warning.
  const count = parameters.filter(([, value]) => value === undefined).length;
  return (
    <Badge
      {...common}
      {...(count > 0 && { isWarning: true, icon: 'warning' })}
      tooltip={<ParameterLines parameters={parameters} />}
    >
      {count > 0
        ? text('snippet.parameter.badge.not.set.warning', { count })
        : text('common:snippet.parameters')}
    </Badge>
  );
}
