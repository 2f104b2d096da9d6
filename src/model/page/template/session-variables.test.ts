/*
 * Runs the functions that set up a session's variables on small literal inputs and checks the
 * resulting entries. The first test follows one name through four sources and on into the dotted
 * form; the others take up flows that feed each other, flows added to a running session, and
 * masking. Nothing is shared between the tests, so each can change the maps and credentials that
 * it builds.
 */
import { expect, test } from 'vitest';
import { importAndGetUserDefinedVariables, importFlowParametersFromFlow } from './declared-variables.ts';
import {
  convertInitialVariablesToNamespace,
  generateVariableMapForTraining,
  getUnresolvedDataDrivenVariablesFromFlows,
} from './session-variables.ts';

test('the nearest source decides, and given values may refer to those before them', () => {
  const credential = { id: 'c', cloud_only: true, properties: { username: 'ann', password: 'secret' } };
  const map = generateVariableMapForTraining({
    credential,
    url: 'http://x',
    flows: [{ flow_type: 'zerezuzezo', variables: { inputs: [{ name: 'who', default_value: 'flow' }] } }],
    test: {
      invariant_id: 't',
      variables: { inputs: [{ name: 'who', default_value: 'test' }, { name: 'a b' }] },
    },
    environment: { id: 'e', variables: { who: 'environment', greeting: 'Hi {{@who}} at {{@app.url}}' } },
    dataTableScenario: { id: 's', variables: [{ name: 'user.who', value: '{{@greeting}}!' }] },
    mobileDeviceConfiguration: { platform: 'ios', screen_dimensions: { height: 800 } },
  });
  expect(map['user.greeting']).toMatchObject({ value: 'Hi environment at http://x', source: 'environment' });
  expect(map['user.who']).toMatchObject({
    value: 'Hi environment at http://x!',
    sourceId: 's',
    humanizedName: 'who',
  });
  // The number stays a number as the value, while its unresolved form is text.
  expect(map['mobile.device_height']).toMatchObject({ value: 800, unresolvedValue: '800' });
  // An iOS device without a known API level gets no such entry. The array makes the dotted name
  // one key rather than a path.
  expect(map).not.toHaveProperty(['mobile.os_api_level']);
  // Because of cloud_only the password is replaced in the given credential too, so both objects
  // are searched.
  expect(JSON.stringify([map, credential])).not.toContain('secret');

  const variables = convertInitialVariablesToNamespace(map);
  // The input 'a b' gives no variable. Replacing who kept its place in the map, so it still stands
  // before greeting.
  expect(Object.keys(variables.user!)).toEqual(['who', 'greeting']);
  expect(variables['web.defaults.credentials.password']).toMatchObject({ maskDisplay: true, readOnly: true });
  expect(variables['web.defaults.credentials.username']).toMatchObject({
    maskDisplay: false,
    source: 'Plan',
  });
  expect(variables['user.who']).toMatchObject({
    source: 'DataTable',
    readOnly: false,
    variableType: 'input',
  });
  expect(variables['web.runtime.flow_run_ordinal_index']).toMatchObject({
    value: 1,
    variableType: 'loopIndex',
  });
});

test('what an earlier flow gives out is not asked for', () => {
  const flow = (id: string, inputs: string[], outputs: string[], flow_type = 'zerezuzezo') => ({
    flow_type,
    invariant_id: id,
    variables: {
      inputs: inputs.map(name => ({ name, default_value: id })),
      outputs: outputs.map(name => ({ name })),
    },
  });
  // The api flow is passed over, so x is missing. Flow 1 asks for a and gives out b; in flow 2,
  // user.a is the same input as a, b is already given, and c alone is new.
  const flows = [flow('api', ['x'], [], 'api'), flow('1', ['a'], ['b']), flow('2', ['user.a', 'b', 'c'], [])];
  expect(getUnresolvedDataDrivenVariablesFromFlows(flows).map(each => [each.name, each.sourceId])).toEqual([
    ['user.a', '1'],
    ['user.c', '2'],
  ]);
});

test('flows bring their inputs and parameters along', () => {
  const variables = convertInitialVariablesToNamespace({});
  // Put in before the flow is imported, so that its input of the same name meets an existing
  // variable.
  variables['user.known'] = {
    name: 'user.known',
    humanizedName: 'known',
    variableType: 'generated',
    value: 'kept',
  };
  const flow = {
    parameters: [{ name: 'size', default_value: '{{@known}}' }],
    variables: { inputs: [{ name: 'known', default_value: 'new' }, { name: 'added' }, { name: 'web' }] },
  };
  const added = importAndGetUserDefinedVariables(flow, variables);
  importFlowParametersFromFlow(variables, flow);
  // The result lists what was really added: known existed before, and web gives no variable.
  expect(Object.keys(added)).toEqual(['user.added']);
  expect(added['user.added']).toEqual(variables['user.added']);
  expect(added['user.added']).toMatchObject({
    unresolvedValue: '',
    value: '[not yet evaluated]',
    source: 'Default value',
  });
  expect(variables['user.known']!.value).toBe('kept');
  // The parameter's default refers to known, which still holds 'kept' and not the flow's 'new'.
  expect(variables['flow.size']).toMatchObject({
    value: 'kept',
    unresolvedValue: '{{@known}}',
    readOnly: true,
  });
});

test('nobody sees the secrets of a log-in', () => {
  const properties = { username: 'ann', password: 'hush', totp_secret: 'HUSH' };
  const variables = convertInitialVariablesToNamespace(
    generateVariableMapForTraining({ credential: { id: 'c', properties }, url: 'http://x', flows: [] }),
  );
  const isHidden = (name: string) => variables[`web.defaults.credentials.${name}`]?.maskDisplay;
  // The end of a property's name decides, so totp_secret is hidden just like password.
  expect(Object.keys(properties).map(isHidden)).toEqual([false, true, true]);
});
