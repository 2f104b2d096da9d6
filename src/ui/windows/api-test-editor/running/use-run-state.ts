import { useMemo, useState } from 'react';
import { checksAsText } from '../../../../api-tests/document/items.ts';
import type { ApiTestFormValues, StepExecutionResult } from '../../../../api-tests/document/types.ts';
import {
  type ApiTestEditorWindow,
  type RunTarget,
  stepExecutionKey,
} from '../../../../api-tests/editor-window/contract.ts';
import { localFilesOf } from '../../../../api-tests/files/file-references.ts';
import { messageOf } from '../../../../model/page/reporting.ts';
import { DocumentStore } from '../document/document-store.ts';
import type { EditorDocument } from '../document/use-document.ts';
import type { ApiTestFiles } from '../files/file-context.ts';
import type { RunState, StepTurn } from './run-state.ts';

interface RunSettings {
  store: EditorDocument;
  editorWindow: Pick<ApiTestEditorWindow, 'runApiTest' | 'stopApiTest'>;
  branchName: string;
  variables: RunVariables;
  files: Pick<ApiTestFiles, 'maySend' | 'allowedFiles'>;
}

/** A whole run begins without what earlier ones have found; a part goes on with it. */
export interface RunVariables {
  read(isWhole: boolean): Record<string, string>;
  found(values: Record<string, string>, isWhole: boolean): void;
  suppliedNames: string[];
}

const stoppedStep: StepExecutionResult = { assertions: [], vornConsoleEvents: [], wasStopped: true };

/** Runs the test or a part of it; each result is there as soon as its step has run. */
export function useRunState({ store, editorWindow, branchName, variables, files }: RunSettings) {
  const [state] = useState(() => new DocumentStore<RunState>({ steps: {} }));
  return useMemo(() => {
    let round = 0;
    const run = async (target?: RunTarget) => {
      const sent = localFilesOf(itemsOf(store.document, target).map(({ item }) => item));
      if (sent.length && !(await files.maySend(sent))) return;
      const own = ++round;
      const { test, flows, flowInstances } = store.document;
      const checks = new Map(
        itemsOf(store.document, target).map(({ id, item }) => [
          stepExecutionKey(id, item.id ?? ''),
          checksAsText(item),
        ]),
      );
      const waiting = turnsOf([...checks.keys()]);
      const withChecks = (step: string, result: StepExecutionResult) => [
        step,
        { ...result, checks: checks.get(step) ?? '' },
      ];
      const steps = Object.fromEntries(Object.entries(state.document.steps).filter(([key]) => !waiting[key]));
      state.write([], { steps, waiting } satisfies RunState);
      try {
        const ended = await editorWindow.runApiTest(
          {
            document: { test, flows, flowInstances },
            ...(target && { at: target }),
            variableCurrentValues: variables.read(!target),
            suppliedNames: variables.suppliedNames,
            localFiles: files.allowedFiles(),
            branchName,
          },
          finished => {
            if (own !== round) return;
            const { steps: earlier, waiting: before } = state.document;
            const left = { ...before };
            for (const { step } of finished) delete left[step];
            const [next] = Object.keys(left);
            if (next) left[next] = 'running';
            const results = Object.fromEntries(finished.map(({ step, result }) => withChecks(step, result)));
            state.write([], { steps: { ...earlier, ...results }, waiting: left });
          },
        );
        if (own !== round) return;
        variables.found(ended.variables, !target);
        const [unanswered] = ended.wasStopped ? Object.keys(state.document.waiting ?? {}) : [];
        state.write([], {
          steps: {
            ...state.document.steps,
            ...Object.fromEntries(Array.from(ended.steps, each => withChecks(...each))),
            ...(unanswered && { [unanswered]: stoppedStep }),
          },
          apiTestError: ended.apiTestError,
        });
      } catch (error) {
        if (own !== round) return;
        state.write([], { steps: state.document.steps, apiTestError: { message: messageOf(error) } });
      }
    };
    return { state, run: (target?: RunTarget) => void run(target), stop: () => editorWindow.stopApiTest() };
  }, [state, store, editorWindow, branchName, variables, files]);
}

/** What a run of the target sends, with the position that it is sent at. */
const itemsOf = ({ flows, flowInstances }: ApiTestFormValues, target: RunTarget | undefined) =>
  flowInstances.flatMap(({ id, flowReferenceId }, flowIndex) => {
    if (target && target.flowIndex !== flowIndex) return [];
    const items = flows[flowReferenceId]?.api_steps?.item ?? [];
    return items
      .filter((_, stepIndex) => target?.stepIndex === undefined || target.stepIndex === stepIndex)
      .map(item => ({ id, item }));
  });

const turnsOf = (keys: readonly string[]): Record<string, StepTurn> =>
  Object.fromEntries(keys.map((key, at) => [key, at ? 'awaiting_precondition' : 'running']));
