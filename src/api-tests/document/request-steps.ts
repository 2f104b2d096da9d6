import type { ApiTestStep, ApiTestStepRequestBodyDefinition } from '../../api/models/index.ts';
import type { KeyValueRow, PostmanItem } from './types.ts';
import { unbuilt } from './unbuilt.ts';

/** A request as the service's test generation describes it. */
export type ItemDefinition = ApiTestStep;

/** A step to insert into a flow. Throws when the definition has no request. */
export function itemDefinitionToItem(_definition: ItemDefinition): PostmanItem {
  return unbuilt('itemDefinitionToItem');
}

/** Throws when the item has no request. */
export function itemToItemDefinition(_item: PostmanItem): ItemDefinition {
  return unbuilt('itemToItemDefinition');
}

export function contentTypeHeaderForBody(
  _body: Pick<ApiTestStepRequestBodyDefinition, 'mode'> | undefined,
): KeyValueRow | undefined {
  return unbuilt('contentTypeHeaderForBody');
}
