/*
 * Edits one pre- or post-request script together with its snippets, both kept in a single event of
 * the open document. The indexes passed in choose the scope: useEventPath turns them into the path
 * of a request's event, a flow's event or a field of the test's own configuration. The tab reads
 * the event at that path, and the snippet list and the code editor both save through change. The
 * editor's text is split at line breaks into exec, and an emptied editor gives an empty list, not
 * one blank line.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { findFirstMatchingEvent } from '../../../../api-tests/document/items.ts';
import { scriptLines } from '../../../../api-tests/document/snippets.ts';
import type { Listen, PostmanEvent } from '../../../../api-tests/document/types.ts';
import { TEST_LISTEN } from '../../../../api-tests/document/vocabulary.ts';
import { helpAddress } from '../../../../trainer/store/actions/web-application.ts';
import { SourceCodeEditor } from '../../../kit/code-editor/source-code-editor.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { getCompletersForSnippetType } from '../../../snippets/snippet-types.ts';
import type { Path } from '../document/document-store.ts';
import {
  flowPath,
  itemPath,
  useDocumentValue,
  useEditorDocument,
  useStepKey,
} from '../document/use-document.ts';
import { EventSnippets } from './event-snippets.tsx';
import styles from './scripts.module.css';

interface ScriptEventTabProps {
  listen: Listen;
  /** Neither: the scripts around every request of the test. */
  flowIndex?: number;
  stepIndex?: number;
  readOnly?: boolean;
  children?: ReactNode;
}

/** The script before or after a request, every request of a flow, or every request of the test. */
export function ScriptEventTab({
  listen,
  flowIndex,
  stepIndex,
  readOnly = false,
  children,
}: ScriptEventTabProps) {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const path = useEventPath(listen, flowIndex, stepIndex);
  const event = useDocumentValue<PostmanEvent | undefined>(path);
  // Serves as the editor's React key: when it changes, a fresh editor is mounted instead of one
  // step's editor being carried over to another.
  const stepKey = useStepKey(flowIndex ?? -1, stepIndex ?? -1);
  // An event that is only looked at changes nothing: it gets what it lacks with the first change.
  const [newId] = useState(() => crypto.randomUUID());
  const id = event?.id ?? newId;
  // The order of the spreads matters: the defaults come first, then whatever the document holds
  // now, then the changed fields. A first change thus creates a complete event, and a later one
  // keeps the fields it does not name. The event is read again here so that a change made since
  // the last render is not overwritten.
  const change = (fields: Partial<PostmanEvent>) =>
    store.write(path, {
      id,
      listen,
      script: { type: 'text/javascript', exec: [] },
      ...(store.read(path) as PostmanEvent | undefined),
      ...fields,
    });

  return (
    <div className={styles.tab}>
      <p>
        {text(`api.test.editor.scripts.${listen === TEST_LISTEN ? 'post' : 'pre'}.details`)}{' '}
        <a href={helpAddress('api-test-scripts')} target="_blank" rel="noreferrer">
          {text('common:learn.more')}
        </a>
      </p>
      {children}
      <EventSnippets
        path={[...path, 'vornSnippets']}
        entries={event?.vornSnippets ?? []}
        setEntries={vornSnippets => change({ vornSnippets })}
        {...{ listen, readOnly, flowIndex, stepIndex }}
      />
      <SourceCodeEditor
        key={stepKey}
        ariaLabel={text('scripts.editor')}
        text={scriptLines(event).join('\n')}
        isReadOnly={readOnly}
        height={200}
        extraCompleters={getCompletersForSnippetType('postman')}
        optionsOverrides={editorOptions}
        onChange={script =>
          change({
            script: { type: 'text/javascript', ...event?.script, exec: script ? script.split('\n') : [] },
          })
        }
      />
    </div>
  );
}

const editorOptions = { showPrintMargin: false };

/** One past the end of the list where there is no such event yet. */
function useEventPath(listen: Listen, flowIndex?: number, stepIndex?: number): Path {
  // Hooks must run on each render, so a missing flow index becomes -1, which no list entry has,
  // instead of the call being skipped.
  const flowId = useDocumentValue<string | undefined>(['flowInstances', flowIndex ?? -1, 'flowReferenceId']);
  const list = useMemo(() => {
    if (flowId === undefined) return undefined;
    return stepIndex === undefined
      ? flowPath(flowId, 'api_steps', 'event')
      : itemPath(flowId, stepIndex, 'event');
  }, [flowId, stepIndex]);
  // The same holds here: without a list the hook still needs some path, and its result goes unused
  // because the branch below returns first.
  const events = useDocumentValue<PostmanEvent[] | undefined>(list ?? ['no events']);
  if (!list) {
    const field = listen === TEST_LISTEN ? 'post_request_snippets' : 'pre_request_snippets';
    return ['test', 'form_api_configuration', field];
  }
  const { eventIndex } = findFirstMatchingEvent(events, listen);
  // With one event of the other kind in the list the path ends in 1, and with no list at all in 0,
  // so the first write adds an entry behind the existing ones.
  return [...list, eventIndex < 0 ? (events?.length ?? 0) : eventIndex];
}
