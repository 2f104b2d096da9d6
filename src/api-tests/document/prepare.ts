import type { ApiConfiguration, UserDefinedInputVariable } from '../../api/models/index.ts';
import { uuidV4 } from '../../model/page/index.ts';
import {
  apiTestAuthToPostmanAuth,
  isSupportedAuth,
  postmanAuthToApiTestAuth,
  postmanAuthToVornAuth,
} from './auth.ts';
import { flattenFolders } from './flatten-folders.ts';
import { textOfValue } from './form-values.ts';
import {
  createEmptyRequest,
  createEmptyRequestEventArray,
  eventsIn,
  findFirstMatchingEvent,
} from './items.ts';
import { tidyRequest } from './request-shape.ts';
import { removeVornGeneratedScripts } from './saved-form.ts';
import {
  executableSnippetsToPostmanEvent,
  freeFolderScript,
  joinEvents,
  postmanEventToExecutableSnippets,
  withoutSnippets,
} from './snippets.ts';
import type {
  ApiFlow,
  ApiTest,
  ApiTestFormValues,
  FormApiConfiguration,
  Listen,
  PostmanCollection,
  PostmanEvent,
  PostmanItem,
  PostmanVariable,
} from './types.ts';
import { INHERIT_AUTH_FROM_PARENT_VALUE, NO_AUTH, PREREQUEST_LISTEN, TEST_LISTEN } from './vocabulary.ts';

/** The functions here bring what is loaded into the shape that the forms bind to. They change what they are given. */

/** The whole document, once, before it is edited. */
export function prepareApiTestForEditing<Values extends Pick<ApiTestFormValues, 'test' | 'flows'>>(
  values: Values,
): Values {
  const { test, flows } = values;
  for (const flow of Object.values(flows)) prepareFlowForEditing(flow);
  const [firstKey] = test.flows ?? [];
  const first = firstKey === undefined ? undefined : flows[firstKey];
  moveCollectionSettingsToTest(first, test);
  moveCollectionVariablesToTest(first, test);
  test.form_api_configuration = apiConfigurationToForm(test.api_configuration);
  test.variables = { ...test.variables, inputs: test.variables?.inputs ?? [] };
  return values;
}

/** One flow that enters the document. Folders give up their requests: the editor lists no others. */
export function prepareFlowForEditing(flow: ApiFlow): ApiFlow {
  flow.api_steps = normalizeCollectionForEditor(flattenFolders(flow.api_steps ?? {}));
  return flow;
}

/** `previous` is the collection that it replaces, whose variables it keeps. */
export function normalizeCollectionForEditor(
  collection: PostmanCollection,
  previous?: PostmanCollection,
): PostmanCollection {
  if (!collection.item) {
    collection.item = [normalizeItemForEditor(createEmptyRequest())];
  } else {
    const vornAuth = postmanAuthToVornAuth(collection.auth, INHERIT_AUTH_FROM_PARENT_VALUE);
    collection.vornTemporaryStorage = { vornAuth };
    for (const item of collection.item) normalizeItemForEditor(item);
  }
  if (collection.event) collection.event = eventsToEdit(collection.event);
  const { variable } = collection;
  if (variable) {
    const isKnown = ({ key }: PostmanVariable) => variable.some(own => own.key === key);
    variable.push(...(previous?.variable ?? []).filter(earlier => !isKnown(earlier)));
  }
  return collection;
}

export function normalizeItemForEditor(item: PostmanItem): PostmanItem {
  item.id ||= uuidV4();
  tidyRequest(item);
  item.vornTemporaryStorage = {
    ...item.vornTemporaryStorage,
    vornProtocolProfileBehavior: Object.entries(item.protocolProfileBehavior ?? {}).map(([key, value]) => ({
      key,
      value: settingText(value),
    })),
    vornAuth: postmanAuthToVornAuth(item.request?.auth, INHERIT_AUTH_FROM_PARENT_VALUE),
  };
  normalizeItemEvents(item);
  return item;
}

/** The text that gives the value back when it is read as JSON, or as itself when it is none. */
function settingText(value: unknown): string {
  return typeof value === 'string' && !isJson(value) ? value : JSON.stringify(value);
}

function isJson(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}

/** The scripts of these events hold only what the user has written: no snippets and nothing generated. */
function eventsToEdit(given: PostmanEvent[] | PostmanEvent | null | undefined): PostmanEvent[] {
  const events = eventsIn(given);
  for (const event of events) {
    if (event.script) event.script.exec = withoutSnippets(event);
    removeVornGeneratedScripts(event);
    if (event.vornSnippets) event.vornSnippets = event.vornSnippets.map(freeFolderScript);
  }
  return joinEvents(events);
}

function normalizeItemEvents(item: PostmanItem): void {
  item.event = eventsToEdit(item.event);
  if (!item.event.length) {
    item.event = createEmptyRequestEventArray();
    return;
  }
  const { eventValue } = findFirstMatchingEvent(item.event, TEST_LISTEN);
  if (!eventValue) {
    item.event.push(...createEmptyRequestEventArray());
    return;
  }
  for (const list of ['vornAssertions', 'vornVariables'] as const) {
    eventValue[list] ??= [];
    for (const entry of eventValue[list]) entry.id ||= uuidV4();
  }
}

function apiConfigurationToForm(configuration: ApiConfiguration | null | undefined): FormApiConfiguration {
  const { authentication, pre_request_snippets, post_request_snippets } = configuration ?? {};
  return {
    authentication: postmanAuthToVornAuth(
      apiTestAuthToPostmanAuth(authentication ?? { type: NO_AUTH }),
      NO_AUTH,
    ),
    pre_request_snippets: executableSnippetsToPostmanEvent(pre_request_snippets ?? [], PREREQUEST_LISTEN),
    post_request_snippets: executableSnippetsToPostmanEvent(post_request_snippets ?? [], TEST_LISTEN),
  };
}

/** Only a flow of this test alone gives its log-in and scripts away, and only to a test without any. */
function moveCollectionSettingsToTest(flow: ApiFlow | undefined, test: ApiTest): void {
  if (!flow || flow.reusable || test.api_configuration) return;
  const collection = flow.api_steps ?? {};
  flow.api_steps = collection;
  const { auth } = collection;
  const event = eventsIn(collection.event);
  const isActive = (own: PostmanEvent) => !own.disabled;
  const snippetsOf = (listen: Listen) =>
    event.filter(own => isActive(own) && own.listen === listen).flatMap(postmanEventToExecutableSnippets);
  // The test's record has no place for a kind of log-in that the editor does not know: that one stays.
  const canMove = !auth?.type || isSupportedAuth(auth.type);
  test.api_configuration = {
    authentication: (canMove && postmanAuthToApiTestAuth(auth)) || { type: NO_AUTH },
    pre_request_snippets: snippetsOf(PREREQUEST_LISTEN),
    post_request_snippets: snippetsOf(TEST_LISTEN),
  };
  collection.event = event.filter(own => !isActive(own));
  if (!canMove) return;
  delete collection.auth;
  collection.vornTemporaryStorage = { vornAuth: { type: INHERIT_AUTH_FROM_PARENT_VALUE } };
}

/**
 * Only from a flow of this test alone: other tests may run a shared one with its own variables. With `keepsOthers` a
 * variable stays where it is when the test has another value under its name.
 */
export function moveCollectionVariablesToTest(
  flow: ApiFlow | undefined,
  test: ApiTest,
  keepsOthers = false,
): void {
  const collection = flow?.api_steps;
  if (!collection || flow.reusable) return;
  const { variable = [] } = collection;
  const isOther = (own: PostmanVariable) => {
    const input = test.variables?.inputs?.find(({ name }) => name === (own.key || own.id));
    const value = textOfValue(own.value);
    return input !== undefined && value !== undefined && value !== (input.default_value ?? '');
  };
  const variables = variable.filter(own => !own.disabled && !(keepsOthers && isOther(own)));
  if (!variables.length) return;
  const moved = new Map(
    variables.flatMap(variable => toInput(variable) ?? []).map(input => [input.name, input]),
  );
  const known = test.variables?.inputs ?? [];
  const updated = known.map(input => ({
    ...input,
    default_value: moved.get(input.name)?.default_value ?? input.default_value,
  }));
  const added = [...moved.values()].filter(({ name }) => !known.some(input => input.name === name));
  test.variables = { ...test.variables, inputs: [...added, ...updated] } as ApiTest['variables'];
  collection.variable = variable.filter(own => !variables.includes(own));
  if (!collection.variable.length) delete collection.variable;
}

/** What else the format says of a variable stays with it. */
function toInput({ key, id, value, ...more }: PostmanVariable): UserDefinedInputVariable | undefined {
  const name = key || id;
  if (!name) return undefined;
  const default_value = textOfValue(value);
  return { ...more, name, ...(default_value !== undefined && { default_value }) } as UserDefinedInputVariable;
}
