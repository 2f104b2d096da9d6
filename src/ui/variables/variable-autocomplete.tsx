import { createContext, useContext, useMemo } from 'react';
import { FieldNote } from '../kit/form.tsx';
import { SuggestionInput, type SuggestionInputProps } from '../kit/suggestions/suggestion-input.tsx';
import { TriggerMatcher } from '../kit/suggestions/trigger-matcher.ts';
import { useText } from '../shell/texts/use-text.ts';
import { doubtfulReference } from './doubtful-reference.ts';
import { matchVariableTrigger } from './variable-trigger.ts';

/** The names that inputs offer, set by a form for the step that it edits. */
export const VariableContext = createContext<readonly string[]>([]);
VariableContext.displayName = 'VariableContext';

/** A text input that completes references to variables. */
export function VariableAutocomplete(props: Omit<SuggestionInputProps, 'matcher' | 'renderNote'>) {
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
  return (
    <SuggestionInput
      {...props}
      matcher={matcher}
      renderNote={text => <ReferenceDoubt text={text} names={names} />}
    />
  );
}

/** Under a text that refers to no variable although it looks like it. */
function ReferenceDoubt({ text, names }: { text: string; names: readonly string[] }) {
  const say = useText('variables');
  const doubt = doubtfulReference(text, names);
  if (!doubt) return null;
  return (
    <FieldNote kind="warning">{say(`reference.${doubt.kind}`, { reference: doubt.reference })}</FieldNote>
  );
}
