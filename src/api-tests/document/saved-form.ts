import type { ApiConfiguration, Flow } from '../../api/models/index.ts';
import type {
  ApiFlow,
  ApiTest,
  ApiTestFormValues,
  FormApiConfiguration,
  PostmanEvent,
  PostmanItem,
} from './types.ts';
import { unbuilt } from './unbuilt.ts';

/** The flow as the service gets it. The flow itself stays as it is. `name` becomes the collection's. */
export function prepareApiFlowForSave(_flow: ApiFlow, _name?: string): Flow {
  return unbuilt('prepareApiFlowForSave');
}

/** The test as the service gets it, with the positions' configurations. */
export function prepareApiTestForSave(_values: Pick<ApiTestFormValues, 'test' | 'flowInstances'>): ApiTest {
  return unbuilt('prepareApiTestForSave');
}

export function formApiConfigurationToApiConfiguration(
  _form: FormApiConfiguration | undefined,
): ApiConfiguration | undefined {
  return unbuilt('formApiConfigurationToApiConfiguration');
}

/** Checks, variables, log-in and settings of the item into the collection format. Changes the item. */
export function processPostmanItem(_item: PostmanItem): PostmanItem {
  return unbuilt('processPostmanItem');
}

/** Applies the function to every item of the tree. */
export function processPostmanItems(_items: PostmanItem[], _change: (item: PostmanItem) => unknown): void {
  unbuilt('processPostmanItems');
}

/** Takes out the script lines that an earlier save has written. */
export function removeVornGeneratedScripts(_event: PostmanEvent): void {
  unbuilt('removeVornGeneratedScripts');
}

/** Puts the test's log-in and scripts around the flow's own. Changes the flow: never give it the edited one. */
export function wrapFlowWithTestConfiguration(
  _test: Pick<ApiTest, 'api_configuration'>,
  _flow: ApiFlow | Flow,
): void {
  unbuilt('wrapFlowWithTestConfiguration');
}

/** Writes `protocolProfileBehavior` from the rows of the form. */
export function applyProtocolProfileBehavior(_item: PostmanItem): void {
  unbuilt('applyProtocolProfileBehavior');
}

/** Files of form-data rows that an earlier version of the item had uploaded. */
export function carryFormDataFileReferences(_item: PostmanItem, _earlier: PostmanItem): void {
  unbuilt('carryFormDataFileReferences');
}
