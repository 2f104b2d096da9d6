import { expect, test } from 'vitest';
import {
  CreateVariableStep,
  createEvaluateJsStep,
  createOneTimeEvaluateJsStep,
  DatabaseQueryStep,
  FlowSteps,
  migrateLegacyInlineJavascript,
  WaitStep,
} from './index.ts';

const parameters = [
  { name: 'a', default_value: '{{@user.x}}' },
  { name: 'b', default_value: '{{@user.y}}' },
];
const snippet = { id: 's2', invariant_id: 'i', name: 'New', parameters };
const reusable = {
  snippetId: 's1',
  snippetInvariantId: 'i',
  parameterOverrides: [{ name: 'a', value: '{{@user.z}}' }],
};

test('steps follow their reusable snippets to the new version and stay who they are', () => {
  const javaScript = { snippetInvariantId: 'i' };
  const variable = { name: 'user.v', humanizedName: 'v', variableType: 'javascript', javaScript };
  const evaluate = createEvaluateJsStep(reusable, true, 'ELSEIF', { name: 'Old' });
  evaluate.annotations = { note: 'kept' };
  evaluate.setDisabled(true);
  evaluate.setStepId('id-1');
  const others = [new WaitStep(1), createEvaluateJsStep({ snippetInvariantId: 'other' })];
  const flow = new FlowSteps([
    evaluate,
    new CreateVariableStep(variable),
    new DatabaseQueryStep(reusable),
    ...others,
  ]);
  flow.updateSnippetReferences(snippet);

  const updated = { ...reusable, snippetId: 's2' };
  expect(flow.steps).toMatchObject([
    {
      javaScript: updated,
      snippet,
      wrapInConditional: true,
      wrapInConditionalType: 'ELSEIF',
      annotations: { note: 'kept' },
      disabled: true,
      id: 'id-1',
    },
    { variable: { javaScript: { ...updated, parameterOverrides: [] }, snippet } },
    { snippetDescriptor: updated, reusableSnippet: snippet },
    ...others,
  ]);
  expect(flow.steps.slice(3)).toEqual(others);
  expect(variable.javaScript).toBe(javaScript);
});

test('a snippet reads variables through its parameters; the older forms do not tell', () => {
  expect(createEvaluateJsStep(reusable, false, undefined, snippet).inputVariables()).toEqual([
    'user.z',
    'user.y',
  ]);
  expect(
    createEvaluateJsStep({ snippetInvariantId: 'i' }, false, undefined, snippet).inputVariables(),
  ).toEqual(['user.x', 'user.y']);
  expect(createOneTimeEvaluateJsStep('return "{{@user.x}}"').inputVariables()).toBeUndefined();
});

test('one-off scripts of the older form take on the form with parameters', () => {
  const step = createOneTimeEvaluateJsStep('return 1');
  const empty = createOneTimeEvaluateJsStep('');
  migrateLegacyInlineJavascript([step, empty, new WaitStep(1)]);
  expect(step.javaScript).toEqual({
    inlineSnippet: { body: 'return 1', snippet_type: 'javascript', parameters: [] },
    parameterOverrides: [],
  });
  expect(empty.javaScript).toEqual({ encodedJS: '' });
});
