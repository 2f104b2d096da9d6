import { createContext, useContext, useMemo } from 'react';
import { SuggestionInput, type SuggestionInputProps } from '../kit/suggestions/suggestion-input.tsx';
import { TriggerMatcher } from '../kit/suggestions/trigger-matcher.ts';
import { matchVariableTrigger } from './variable-trigger.ts';

/** The names that inputs offer, set by a form for the step that it edits. */
export const VariableContext = createContext<readonly string[]>([]);
VariableContext.displayName = 'VariableContext';

/** A text input that completes references to variables. */
export function VariableAutocomplete(props: Omit<SuggestionInputProps, 'matcher'>) {
  const names = useContext(VariableContext);
  const matcher = useMemo(
    () =>
      new TriggerMatcher({
        triggerables: [
          {
            id: 'variable',
            trigger: matchVariableTrigger,
            options: names,
            getOptionLabel: (name: string) => name,
            optionSuffix: '}}',
          },
        ],
      }),
    [names],
  );
  return <SuggestionInput {...props} matcher={matcher} />;
}
