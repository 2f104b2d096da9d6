/*
 * Defines the columns shared by the tables for headers, query parameters and url-encoded bodies.
 * The first is bound to "disabled" but headed as enabled, hence the inverted checkbox: a ticked
 * row is one that is not disabled.
 */
import { useMemo } from 'react';
import { useText } from '../../../shell/texts/use-text.ts';
import type { FieldDef } from '../../key-value-table/key-value-table.tsx';

/** Whether a row is sent, its name, value and description. */
export function useRowColumns(): FieldDef[] {
  const text = useText('apiTestEditor');
  return useMemo(
    () => [
      { name: text('api.test.editor.params.enabled'), key: 'disabled', type: 'inverted-checkbox' },
      { name: text('api.test.editor.params.key'), key: 'key', width: '28%', variableAutosuggest: true },
      { name: text('api.test.editor.params.value'), key: 'value', variableAutosuggest: true },
      {
        name: text('api.test.editor.params.description'),
        key: 'description',
        width: '26%',
        variableAutosuggest: true,
      },
    ],
    [text],
  );
}
