import type { Ace } from 'ace-builds';
import { useContext, useMemo } from 'react';
import { VariableContext } from '../../../variables/variable-autocomplete.tsx';

/** Offers references to variables in an editor of code, wherever a word is begun. */
export function useVariableCompleters(): Ace.Completer[] {
  const names = useContext(VariableContext);
  return useMemo(
    () => [
      {
        getCompletions: (_editor, _session, _position, _prefix, done) =>
          done(
            null,
            names.map(name => ({ caption: name, value: `{{@${name}}}`, meta: '{{@}}', score: 2000 })),
          ),
      },
    ],
    [names],
  );
}
