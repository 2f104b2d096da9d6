import { apiTestAuthToPostmanAuth } from '../document/auth.ts';
import { restoreFolders } from '../document/flatten-folders.ts';
import { makePlain } from '../document/plain-collection.ts';
import { formApiConfigurationToApiConfiguration, prepareApiFlowForSave } from '../document/saved-form.ts';
import { executableSnippetsToPostmanEvent, expandSnippets, type FindSnippet } from '../document/snippets.ts';
import type { ApiFlow, ApiTest, PostmanCollection, PostmanVariable } from '../document/types.ts';
import {
  NO_AUTH,
  PREREQUEST_LISTEN,
  SUPPORTED_COLLECTION_SCHEMA,
  TEST_LISTEN,
} from '../document/vocabulary.ts';

/**
 * The flow as a file that other programs run: what its requests get from the test (variables, log-in, scripts) and from
 * snippets stands in the collection itself.
 */
export function exportedCollection(
  flow: ApiFlow,
  test?: ApiTest,
  findSnippet: FindSnippet = () => undefined,
): PostmanCollection {
  const runnable = structuredClone(flow);
  for (const { event } of runnable.api_steps?.item ?? []) expandSnippets(event, findSnippet);
  const saved = prepareApiFlowForSave(runnable).api_steps as PostmanCollection;
  const collection = makePlain({ ...saved, item: restoreFolders(saved.item ?? []) });
  const { authentication, pre_request_snippets, post_request_snippets } =
    formApiConfigurationToApiConfiguration(test?.form_api_configuration) ?? {};
  const event = [
    executableSnippetsToPostmanEvent(pre_request_snippets ?? [], PREREQUEST_LISTEN),
    executableSnippetsToPostmanEvent(post_request_snippets ?? [], TEST_LISTEN),
  ].filter(({ script, vornSnippets }) => script?.exec?.length || vornSnippets);
  expandSnippets(event, findSnippet);
  const hasLogIn = authentication && authentication.type !== NO_AUTH;
  return {
    ...collection,
    info: {
      schema: SUPPORTED_COLLECTION_SCHEMA,
      ...collection.info,
      name: [collection.info?.name, collection.name, flow.description, test?.name].find(Boolean) as string,
    },
    ...(hasLogIn && !collection.auth && { auth: apiTestAuthToPostmanAuth(authentication) }),
    ...((event.length || collection.event?.length) && { event: [...event, ...(collection.event ?? [])] }),
    variable: [...(collection.variable ?? []), ...variablesOf(test, collection)],
  };
}

function variablesOf(test: ApiTest | undefined, { variable = [] }: PostmanCollection): PostmanVariable[] {
  return (test?.variables?.inputs ?? []).flatMap(({ name, default_value, ...more }) =>
    !name || variable.some(own => own.key === name && !own.disabled)
      ? []
      : [{ ...more, key: name, value: default_value ?? '' }],
  );
}
