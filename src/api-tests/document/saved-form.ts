import type { ApiConfiguration, Flow } from '../../api/models/index.ts';
import { buildAssertionScript, buildVariableScript, failingTest, inBlock } from './assertion-script.ts';
import {
  apiTestAuthToPostmanAuth,
  isSupportedAuth,
  postmanAuthToApiTestAuth,
  postmanAuthToVornAuth,
  vornAuthToPostman,
} from './auth.ts';
import { pruneFlowFileReferences } from './file-references.ts';
import { beginGenerated, endGenerated, withoutGenerated } from './generated-lines.ts';
import { findFirstMatchingEvent, getFormDataArray } from './items.ts';
import {
  collectionSnippetReferences,
  executableSnippetsToPostmanEvent,
  postmanEventToExecutableSnippets,
  scriptLines,
} from './snippets.ts';
import type {
  ApiFlow,
  ApiTest,
  ApiTestFormValues,
  Assertion,
  FormApiConfiguration,
  PostmanAuth,
  PostmanCollection,
  PostmanEvent,
  PostmanItem,
  VornAuth,
} from './types.ts';
import { urlAfterTyping } from './url.ts';
import { INHERIT_AUTH_FROM_PARENT_VALUE, NO_AUTH, PREREQUEST_LISTEN, TEST_LISTEN } from './vocabulary.ts';

/** What the service and other programs read: the editor's own fields turned into what the format has for them. */

/** A copy without fields that have no value. */
const cleanCopy = <T>(value: T): T => JSON.parse(JSON.stringify(value));

/** The flow as the service gets it. The flow itself stays as it is. `name` becomes the collection's. */
export function prepareApiFlowForSave(flow: ApiFlow, name?: string): Flow {
  const saved = cleanCopy(flow);
  const collection = saved.api_steps;
  if (collection) {
    if (name) collection.info = { ...collection.info, name };
    processPostmanItems(collection.item ?? [], processPostmanItem);
    writeAuth(collection, collection.vornTemporaryStorage?.vornAuth);
    delete collection.vornTemporaryStorage;
    saved.snippet_references = collectionSnippetReferences(collection);
  }
  if (saved.parameters) saved.parameters = saved.parameters.filter(parameter => parameter.name);
  pruneFlowFileReferences(saved);
  return saved as Flow;
}

/** The test as the service gets it, with the positions' configurations. */
export function prepareApiTestForSave({
  test,
  flowInstances,
}: Pick<ApiTestFormValues, 'test' | 'flowInstances'>): ApiTest {
  const { form_api_configuration, ...saved } = cleanCopy(test);
  const configurations = flowInstances.map(({ flowConfiguration }) => flowConfiguration);
  const api_configuration = formApiConfigurationToApiConfiguration(form_api_configuration);
  const inputs = saved.variables?.inputs?.filter(input => input.name);
  return {
    ...saved,
    test_type: 'api',
    ...(api_configuration && { api_configuration }),
    ...(inputs && { variables: { ...saved.variables, inputs } }),
    flow_configuration: cleanCopy(
      // Positions are the keys, of a list as of a map.
      Array.isArray(test.flow_configuration)
        ? (configurations.map(entry => entry ?? {}) as never)
        : Object.fromEntries(configurations.map((entry, position) => [position, entry ?? {}])),
    ),
  };
}

export function formApiConfigurationToApiConfiguration(
  form: FormApiConfiguration | undefined,
): ApiConfiguration | undefined {
  if (!form) return undefined;
  const authentication = postmanAuthToApiTestAuth(vornAuthToPostman(form.authentication, NO_AUTH));
  return cleanCopy({
    authentication: authentication ?? { type: NO_AUTH },
    pre_request_snippets: postmanEventToExecutableSnippets(form.pre_request_snippets),
    post_request_snippets: postmanEventToExecutableSnippets(form.post_request_snippets),
  });
}

/** Checks, variables, log-in and settings of the item into the collection format. Changes the item. */
function processPostmanItem(item: PostmanItem): PostmanItem {
  const { eventValue } = findFirstMatchingEvent(item.event, TEST_LISTEN);
  if (eventValue) writeChecks(eventValue);
  // Whoever has not left the field yet has changed the text alone.
  const { url } = item.request ?? {};
  if (url?.raw) item.request!.url = urlAfterTyping(url, url.raw);
  // With a blank that was pasted along no request is sent.
  for (const row of item.request?.header ?? []) if (row.key) row.key = row.key.trim();
  if (item.vornTemporaryStorage) {
    if (item.request) writeAuth(item.request, item.vornTemporaryStorage.vornAuth);
    applyProtocolProfileBehavior(item);
    delete item.vornTemporaryStorage;
  }
  return item;
}

/** What nobody has changed stays as it was written. So does a log-in that the editor has no fields for. */
function writeAuth(owner: { auth?: PostmanAuth | null }, form: VornAuth | undefined): void {
  const before = postmanAuthToVornAuth(owner.auth, INHERIT_AUTH_FROM_PARENT_VALUE);
  if (!form || JSON.stringify(form) === JSON.stringify(before)) return;
  if (form.type === before.type && !isSupportedAuth(form.type)) return;
  const auth = vornAuthToPostman(form, INHERIT_AUTH_FROM_PARENT_VALUE);
  if (auth) owner.auth = auth;
  else delete owner.auth;
}

/** Before the lines of the user, whose script may end in an error. */
function writeChecks(event: PostmanEvent): void {
  removeVornGeneratedScripts(event);
  const checks = [
    ...(event.vornAssertions ?? []).map(scriptOf),
    ...(event.vornVariables ?? []).map(buildVariableScript),
  ].filter(script => script !== undefined);
  if (!checks.length) return;
  event.script = {
    type: 'text/javascript',
    ...event.script,
    exec: [
      beginGenerated('checks'),
      ...inBlock(checks).split('\n'),
      endGenerated('checks'),
      ...scriptLines(event),
    ],
  };
}

function scriptOf(assertion: Assertion): string | undefined {
  try {
    return buildAssertionScript(assertion);
  } catch (error) {
    return failingTest(assertion, error as Error);
  }
}

/** Takes out the script lines that an earlier save has written. */
export function removeVornGeneratedScripts(event: PostmanEvent): void {
  if (event.script) event.script.exec = withoutGenerated(scriptLines(event), 'checks');
}

/** The requests of the tree, also those in folders. */
export const requestsIn = (items: PostmanItem[]): PostmanItem[] =>
  items.flatMap(item => (Array.isArray(item.item) ? requestsIn(item.item) : [item]));

/** Applies the function to each of them. */
export function processPostmanItems(items: PostmanItem[], change: (item: PostmanItem) => unknown): void {
  for (const item of requestsIn(items)) change(item);
}

/** Puts the test's log-in and scripts around the flow's own. Changes the flow: never give it the edited one. */
export function wrapFlowWithTestConfiguration(
  { api_configuration }: Pick<ApiTest, 'api_configuration'>,
  flow: Pick<ApiFlow, 'id' | 'api_steps'> | Pick<Flow, 'id' | 'api_steps'>,
): void {
  const { authentication } = api_configuration ?? {};
  const before = api_configuration?.pre_request_snippets ?? [];
  const after = api_configuration?.post_request_snippets ?? [];
  const collection = flow.api_steps as PostmanCollection | undefined;
  if (!collection || !(authentication || before.length || after.length)) return;
  const { item = [], auth, event } = collection;
  collection.item = [{ name: flow.id || 'Flow', item, ...(auth && { auth }), ...(event && { event }) }];
  if (authentication) collection.auth = apiTestAuthToPostmanAuth(authentication);
  else delete collection.auth;
  collection.event = [
    ...(before.length ? [executableSnippetsToPostmanEvent(before, PREREQUEST_LISTEN)] : []),
    ...(after.length ? [executableSnippetsToPostmanEvent(after, TEST_LISTEN)] : []),
  ];
}

/** Writes `protocolProfileBehavior` from the rows of the form. */
function applyProtocolProfileBehavior(item: PostmanItem): void {
  const rows = item.vornTemporaryStorage?.vornProtocolProfileBehavior ?? [];
  if (!rows.length) {
    delete item.protocolProfileBehavior;
    return;
  }
  item.protocolProfileBehavior = Object.fromEntries(
    rows.flatMap(({ key, value }) => (key && value ? [[key, jsonOrText(value)]] : [])),
  );
}

function jsonOrText(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** Files of form-data rows that an earlier version of the item had uploaded. */
export function carryFormDataFileReferences(item: PostmanItem, earlier: PostmanItem): void {
  const { body } = item.request ?? {};
  if (!body?.formdata) return;
  const known = getFormDataArray(earlier);
  body.formdata = getFormDataArray(item);
  for (const row of body.formdata) {
    if (row.type !== 'file' || !row.src || row.vornFile) continue;
    const vornFile = known.find(({ src }) => src === row.src)?.vornFile;
    if (vornFile) row.vornFile = vornFile;
  }
}
