/*
 * Frames details of a step: free content, rows in a table, or both. `EventScriptList` uses the
 * same frame to show the scripts of events, one code view for each event, in the order given.
 */
import type { ReactNode } from 'react';
import { convertVornSnippetsToExecArray, scriptLines } from '../../../../api-tests/document/snippets.ts';
import type { PostmanEvent } from '../../../../api-tests/document/types.ts';
import { messageOf } from '../../../../model/page/reporting.ts';
import { CodeView } from '../../../kit/code-view/code-view.tsx';
import { toLines } from '../../../kit/code-view/text-lines.ts';
import { useApiSnippets } from '../scripts/api-snippets.ts';
import { type DisplayRow, KeyValueRowsTable } from './key-value-rows-table.tsx';

interface StepDetailsSectionProps {
  children?: ReactNode;
  data?: readonly DisplayRow[];
}

/**
 * Renders nothing when there are neither children nor rows, so no empty section is left behind.
 */
export const StepDetailsSection = ({ children, data = [] }: StepDetailsSectionProps) =>
  children || data.length ? (
    <section className="api-step-details-section">
      {children}
      {data.length > 0 && <KeyValueRowsTable rows={data} />}
    </section>
  ) : null;

interface EventScriptListProps {
  events: readonly PostmanEvent[] | undefined;
  helperText?: string;
}

/** The scripts of events as they run, their snippets written out. */
export function EventScriptList({ events, helperText }: EventScriptListProps) {
  const { find } = useApiSnippets();
  if (!events?.length) return null;
  // An event without snippets shows its own script lines. Otherwise the snippets are written out
  // with the help of `find`; if that throws, the error's message takes the script's place as a
  // comment line, and the other events still show.
  const scriptOf = (event: PostmanEvent): string => {
    if (!event.vornSnippets) return scriptLines(event).join('\n');
    try {
      return convertVornSnippetsToExecArray(event, find).join('\n');
    } catch (error) {
      // The workspace's snippets are still on their way, or one has been deleted.
      return `// ${messageOf(error)}`;
    }
  };
  return (
    <StepDetailsSection>
      {helperText && <p>{helperText}</p>}
      {events.map((event, index) => (
        <CodeView key={event.id ?? index} ariaLabel={event.listen} lines={toLines(scriptOf(event))} />
      ))}
    </StepDetailsSection>
  );
}
