import { createContext, useContext, useMemo } from 'react';
import { isValidVariableName } from '../../model/page/text/variable-references.ts';
import { SuggestionInput, type SuggestionInputProps } from '../kit/suggestions/suggestion-input.tsx';
import { TriggerMatcher } from '../kit/suggestions/trigger-matcher.ts';

/** The names that inputs offer, set by a form for the step that it edits. */
export const VariableContext = createContext<readonly string[]>([]);
VariableContext.displayName = 'VariableContext';

/** Whether a reference to a variable has been begun before the caret: "{{@", or "{{" and later "@". */
export function matchVariableTrigger(text: string): { matchString: string; matchIndex: number } | undefined {
  const opened = text.lastIndexOf('{{');
  const closed = text.lastIndexOf('}}');
  const at = text.lastIndexOf('@');
  if (opened < 0 || closed > opened || at < opened) return undefined;
  // A letter more, so that a name of which nothing is typed yet counts.
  if (!isValidVariableName(`${text.slice(at + 1)}_`)) return undefined;
  return { matchString: text.slice(opened, at + 1), matchIndex: opened };
}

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
