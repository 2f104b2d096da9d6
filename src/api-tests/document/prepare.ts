import type { ApiConfiguration } from '../../api/models/index.ts';
import type {
  ApiFlow,
  ApiTest,
  ApiTestFormValues,
  FormApiConfiguration,
  PostmanCollection,
  PostmanItem,
} from './types.ts';
import { unbuilt } from './unbuilt.ts';

/** These bring what is loaded or imported into the shape that the forms bind to. They change what they are given. */

/** The whole document, once, before it is edited. */
export function prepareApiTestForEditing<Values extends Pick<ApiTestFormValues, 'test' | 'flows'>>(
  _values: Values,
): Values {
  return unbuilt('prepareApiTestForEditing');
}

/** One flow that enters the document. */
export function prepareFlowForEditing(_flow: ApiFlow): ApiFlow {
  return unbuilt('prepareFlowForEditing');
}

/** `previous` is the collection that it replaces, whose variables it keeps. */
export function normalizeCollectionForEditor(
  _collection: PostmanCollection,
  _previous?: PostmanCollection,
): PostmanCollection {
  return unbuilt('normalizeCollectionForEditor');
}

export function normalizeItemForEditor(_item: PostmanItem): PostmanItem {
  return unbuilt('normalizeItemForEditor');
}

export function normalizeItemEvents(_item: PostmanItem): void {
  unbuilt('normalizeItemEvents');
}

export function apiConfigurationToForm(_configuration: ApiConfiguration | undefined): FormApiConfiguration {
  return unbuilt('apiConfigurationToForm');
}

export function moveCollectionSettingsToTest(_flow: ApiFlow | undefined, _test: ApiTest): void {
  unbuilt('moveCollectionSettingsToTest');
}

export function moveCollectionVariablesToTest(_flow: ApiFlow | undefined, _test: ApiTest): void {
  unbuilt('moveCollectionVariablesToTest');
}
