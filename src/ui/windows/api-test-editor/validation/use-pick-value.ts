/*
 * Turns a click on a value in the answer into a change of the step's test event. A variable
 * without a path is served first, then an assertion without one, and otherwise a new assertion is
 * appended. Each click ends in one write of the whole event array, which also adds a test event if
 * the step had none. The value to compare with is looked up in the execution result, not taken
 * from the text on screen.
 */
import { useCallback } from 'react';
import {
  createEmptyAssertion,
  createEmptyRequestEventArray,
  findFirstMatchingEvent,
} from '../../../../api-tests/document/items.ts';
import { findAssertionTargetValue } from '../../../../api-tests/document/responses.ts';
import type {
  PostmanEvent,
  ResponseTarget,
  StepExecutionResult,
} from '../../../../api-tests/document/types.ts';
import { AssertionType, TEST_LISTEN } from '../../../../api-tests/document/vocabulary.ts';
import { HIDDEN_VALUE } from '../../../../model/page/index.ts';
import type { PickValue } from '../../../kit/code-view/code-view.tsx';
import { itemPath, useEditorDocument } from '../document/use-document.ts';

/**
 * Marks an entry that waits for a path: its target is the JSON body and its path is missing or
 * blank.
 */
const isOpen = ({ assertTarget, bodyPath }: ResponseTarget) =>
  assertTarget === 'JSONBody' && !bodyPath?.trim();

/** What a click on a value of the answer does: the check or variable that still lacks a path gets it, or a new check. */
export function usePickValue(
  flowIndex: number,
  stepIndex: number,
  execution: StepExecutionResult | undefined,
): PickValue {
  const store = useEditorDocument();
  return useCallback(
    (bodyPath, shown) => {
      // The document is read at the time of the click, so the callback works on current data
      // without having to change with each edit.
      const flowId = store.document.flowInstances[flowIndex]?.flowReferenceId ?? '';
      const path = itemPath(flowId, stepIndex, 'event');
      const given = (store.read(path) as PostmanEvent[] | undefined) ?? [];
      // The added events exist in this local array until fill writes them, so the document is not
      // touched halfway.
      const events = findFirstMatchingEvent(given, TEST_LISTEN).eventValue
        ? given
        : [...given, ...createEmptyRequestEventArray()];
      // Searched again because the index must point into the array that may just have been
      // extended.
      const { eventIndex, eventValue } = findFirstMatchingEvent(events, TEST_LISTEN);
      const { vornAssertions = [], vornVariables = [] } = eventValue!;
      const variable = vornVariables.findIndex(isOpen);
      // Replaces the test event alone and leaves its neighbours and its other fields as they are.
      const fill = (fields: Partial<PostmanEvent>) =>
        store.write(path, events.with(eventIndex, { ...eventValue!, ...fields }));
      if (variable >= 0) {
        fill({ vornVariables: vornVariables.with(variable, { ...vornVariables[variable]!, bodyPath }) });
        return;
      }
      // A string is compared as it is, anything else as JSON: abc stays abc without quotes, the
      // number 200 becomes "200", and an object { a: 1 } becomes {"a":1}.
      const found = findAssertionTargetValue({ assertTarget: 'JSONBody', bodyPath }, execution, {});
      // What is hidden from people who look on is not written into the test.
      const comparison = shown.includes(HIDDEN_VALUE)
        ? { assertType: AssertionType.Present }
        : {
            assertType: AssertionType.Equals,
            value: typeof found === 'string' ? found : JSON.stringify(found),
          };
      // With no waiting assertion this is -1, and reading index -1 gives undefined, so the
      // assertion below starts from an empty one.
      const open = vornAssertions.findIndex(isOpen);
      // The spread comes first so that a waiting assertion keeps its id and other fields, while
      // target, path and comparison are overwritten.
      const assertion = {
        ...(vornAssertions[open] ?? createEmptyAssertion()),
        assertTarget: 'JSONBody' as const,
        bodyPath,
        ...comparison,
      };
      fill({
        vornAssertions: open < 0 ? [...vornAssertions, assertion] : vornAssertions.with(open, assertion),
      });
    },
    [store, flowIndex, stepIndex, execution],
  );
}
