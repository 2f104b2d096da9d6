/*
 * Shows three tabs for one step: its assertions, its variables and the script that runs on the
 * answer. Both lists sit inside the step's test event in the editor document, so they are read
 * through that event and written back as whole arrays. The add button works on whichever list is
 * selected, and the id of the entry it creates goes down to the lists, which open the card with
 * that id.
 */
import { useState } from 'react';
import {
  createEmptyAssertion,
  createEmptyVariable,
  findFirstMatchingEvent,
  hasScript,
} from '../../../../api-tests/document/items.ts';
import { getResponseContentType } from '../../../../api-tests/document/responses.ts';
import type {
  Assertion,
  PostmanEvent,
  StepExecutionResult,
  VariableAssignment,
} from '../../../../api-tests/document/types.ts';
import { TEST_LISTEN } from '../../../../api-tests/document/vocabulary.ts';
import { TextButton } from '../../../kit/buttons.tsx';
import { TabGroup } from '../../../kit/tab-group.tsx';
import type { TabGroupProps } from '../../../kit/types.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { itemPath, useDocumentValue, useEditorDocument, useStepKey } from '../document/use-document.ts';
import { ScriptEventTab } from '../scripts/script-event-tab.tsx';
import { CountedLabel } from '../tabs/counted-label.tsx';
import tabStyles from '../tabs/tabs.module.css';
import { EntryList } from './entry-list.tsx';

interface ApiValidationTabsProps {
  apiStepExecutionResult: StepExecutionResult | undefined;
  flowIndex: number;
  stepIndex: number;
  readOnly?: boolean;
  tabVariant?: TabGroupProps['tabVariant'];
}

/** What is checked of the answer, what is kept of it, and the script that runs after it. */
export function ApiValidationTabs({
  apiStepExecutionResult,
  flowIndex,
  stepIndex,
  readOnly = false,
  tabVariant = 'standard',
}: ApiValidationTabsProps) {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  // Events are addressed by the flow that this position refers to, not by the position itself, so
  // two positions with the same flowReferenceId edit the same assertions and variables.
  const flowId = useDocumentValue<string | undefined>(['flowInstances', flowIndex, 'flowReferenceId']) ?? '';
  const eventsPath = itemPath(flowId, stepIndex, 'event');
  const events = useDocumentValue<PostmanEvent[] | undefined>(eventsPath);
  // Used as the React key of the lists: when it changes they mount afresh, so an opened entry is
  // not carried over to another step.
  const stepKey = useStepKey(flowIndex, stepIndex);
  // Index into the headers: 0 is assertions, 1 is variables, 2 is the script. The order of lists
  // and of the tab group's children must stay in step with it.
  const [chosen, setChosen] = useState(0);
  /** What was just added is open. */
  const [added, setAdded] = useState<string>();

  // Fills the mark on the script tab, and also picks the text for an empty assertion list, which
  // then points to the script.
  const hasOwnScript = hasScript(events, TEST_LISTEN);
  const { eventIndex, eventValue } = findFirstMatchingEvent(events, TEST_LISTEN);
  const contentType = getResponseContentType(apiStepExecutionResult?.response);
  const lists = [
    {
      key: 'assertions',
      path: [...eventsPath, eventIndex, 'vornAssertions'],
      entries: eventValue?.vornAssertions ?? [],
      create: (): Assertion | VariableAssignment => createEmptyAssertion(contentType),
      empty: text(
        hasOwnScript
          ? 'apiTestValidationTabs.checked.in.script'
          : 'apiTestValidationTabs.click.add.button.create.assertion',
        { tab: text('apiTestValidationTabs.postrequest') },
      ),
    },
    {
      key: 'variables',
      path: [...eventsPath, eventIndex, 'vornVariables'],
      entries: eventValue?.vornVariables ?? [],
      create: (): Assertion | VariableAssignment => createEmptyVariable(contentType),
      empty: text('apiTestValidationTabs.click.add.button.create.variable'),
    },
  ];
  // On the script tab the index is 2 while lists has two items, so this is undefined and no add
  // button is rendered.
  const shown = lists[chosen];
  const add = () => {
    if (!shown) return;
    const entry = shown.create();
    // The entry is created before the write so that its id is at hand for setAdded; it goes to the
    // end of the list.
    store.write(shown.path, [...shown.entries, entry]);
    setAdded(entry.id);
  };
  return (
    <TabGroup
      showDivider
      tabVariant={tabVariant}
      ariaLabel={text('apiTestValidation.validation.and.variable.assignment')}
      className={tabStyles.tabs ?? ''}
      selectedTabIndexExternal={chosen}
      setSelectedTabIndexExternal={setChosen}
      headers={[
        ...lists.map(({ key, entries }) => ({
          tabKey: key,
          label: <CountedLabel label={text(`apiTestValidationTabs.${key}`)} count={entries.length} />,
        })),
        {
          tabKey: 'postrequest',
          label: <CountedLabel label={text('apiTestValidationTabs.postrequest')} isFilled={hasOwnScript} />,
        },
      ]}
      {...(shown &&
        !readOnly && {
          contentRight: (
            <TextButton startIcon="add" label={text('apiTestValidationTabs.add')} onClick={add} />
          ),
        })}
    >
      {lists.map(({ key, path, entries, empty }) => (
        <EntryList
          key={stepKey}
          label={text(`apiTestValidationTabs.${key}`)}
          entries={entries}
          onChange={next => store.write(path, next)}
          empty={readOnly ? undefined : empty}
          {...{ apiStepExecutionResult, flowIndex, readOnly, added }}
        />
      ))}
      <ScriptEventTab listen="test" {...{ flowIndex, stepIndex, readOnly }} />
    </TabGroup>
  );
}
