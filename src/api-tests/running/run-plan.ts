import type { Snippet } from '../../api/models/index.ts';
import { variableValuesAt } from '../document/form-values.ts';
import { fileBodiesOf, impliedContentType } from '../document/items.ts';
import { makePlain } from '../document/plain-collection.ts';
import {
  prepareApiFlowForSave,
  prepareApiTestForSave,
  requestsIn,
  wrapFlowWithTestConfiguration,
} from '../document/saved-form.ts';
import { collectionSnippetReferences, expandSnippets, testSnippetReferences } from '../document/snippets.ts';
import type { ApiFlow, PostmanCollection, PostmanEvent, PostmanItem } from '../document/types.ts';
import type { RunRequest } from '../editor-window/contract.ts';
import { localFilesOf } from '../files/file-references.ts';
import type { FlowRun } from './contract.ts';

/** What a run needs that the document only names. */
export interface RunSupplies {
  /** By invariant id. */
  findSnippet(invariantId: string): Promise<Pick<Snippet, 'body'> | undefined>;
  /** Where a copy of the uploaded file is on this machine. */
  fetchUpload(file: { id: string; name: string }): Promise<string>;
}

/** The test as it stands in the editor, saved or not, as collections that run by themselves. */
export async function planFlows(
  { document, at, variableCurrentValues, suppliedNames = [], localFiles = [] }: RunRequest,
  supplies: RunSupplies,
): Promise<FlowRun[]> {
  const { flows, flowInstances } = document;
  const test = prepareApiTestForSave(document);
  const prepared = new Map<string, PostmanCollection>();
  const chosen = flowInstances.flatMap((instance, position) =>
    at && at.flowIndex !== position ? [] : [{ instance, position }],
  );
  const { ownValues, environment } = apart(document, variableCurrentValues, suppliedNames);
  const plans: FlowRun[] = [];
  const uploads: string[] = [];
  const fetchUpload: RunSupplies['fetchUpload'] = async file => {
    const path = await supplies.fetchUpload(file);
    uploads.push(path);
    return path;
  };
  const refuseOthers = (files: string[]) => {
    const other = files.find(path => !localFiles.includes(path));
    if (other !== undefined) throw new Error(`Nobody has allowed this test to send the file "${other}".`);
  };
  const names = Object.values(flows).map(({ api_steps }) => api_steps?.info?.name);
  for (const { instance, position } of chosen) {
    const key = instance.flowReferenceId;
    const flow = flows[key];
    if (!flow) throw new Error('The test runs a flow that is not there.');
    const steps = flow.api_steps?.item ?? [];
    // Scripts may ask for it, also in a flow that somebody has made of a part of the collection.
    const name = flow.api_steps?.info?.name || names.find(Boolean);
    const item = at?.stepIndex === undefined ? steps : steps.slice(at.stepIndex, at.stepIndex + 1);
    const files = localFilesOf(item);
    refuseOthers(files);
    const collection =
      prepared.get(key) ??
      (await prepareCollection(
        { ...flow, api_steps: { ...flow.api_steps, info: { ...flow.api_steps?.info, name }, item } },
        test,
        { ...supplies, fetchUpload },
      ));
    prepared.set(key, collection);
    const variables = variableValuesAt(document, ownValues, position);
    // A step that is tried out alone is asked for once.
    const iterations = at?.stepIndex === undefined ? instance.flowConfiguration?.iterations : undefined;
    plans.push({
      collection,
      variables,
      environment,
      ...(iterations && { iterations }),
      flowInstanceId: instance.id,
      files: [...files, ...uploads],
    });
  }
  return plans;
}

/**
 * What the test's surroundings supply is the environment, and so is every value that the test has no variable for. A
 * current value of the test's own variable takes the place of its initial one.
 */
function apart(
  { test, flows }: RunRequest['document'],
  currentValues: Record<string, string>,
  suppliedNames: string[],
): Record<'ownValues' | 'environment', Record<string, string>> {
  const inputs = (test.variables?.inputs ?? []).map(({ name }) => name);
  const ofFlows = Object.values(flows).flatMap(({ api_steps }) => api_steps?.variable ?? []);
  const own = new Set([...inputs, ...ofFlows.map(({ key, id }) => key || id)]);
  const isOwn = ([name]: [string, string]) => own.has(name) && !suppliedNames.includes(name);
  const values = Object.entries(currentValues);
  return {
    ownValues: Object.fromEntries(values.filter(isOwn)),
    environment: Object.fromEntries(values.filter(entry => !isOwn(entry))),
  };
}

async function prepareCollection(
  given: ApiFlow,
  test: ReturnType<typeof prepareApiTestForSave>,
  supplies: RunSupplies,
): Promise<PostmanCollection> {
  const flow = structuredClone(given);
  const collection = flow.api_steps as PostmanCollection;
  const items = requestsIn(collection.item ?? []);
  const references = [...collectionSnippetReferences(collection), ...testSnippetReferences(test)];
  const ids = [...new Set(references.map(({ id }) => id))];
  const found = await Promise.all(ids.map(async id => [id, await supplies.findSnippet(id)] as const));
  const snippets = new Map(found);
  const expand = (events: PostmanEvent[] | undefined) => expandSnippets(events, id => snippets.get(id));
  for (const item of items) {
    expand(item.event);
    await supplyFiles(item, supplies);
  }
  expand(collection.event);

  const runnable = prepareApiFlowForSave(flow);
  wrapFlowWithTestConfiguration(test, runnable);
  const wrapped = runnable.api_steps as PostmanCollection;
  if (wrapped.item?.[0]?.item) expand(wrapped.event);
  return withPlainReferences(makePlain(wrapped));
}

/** A file of the service's store is sent from a copy on this machine, and with the type that the editor shows. */
async function supplyFiles(item: PostmanItem, { fetchUpload }: RunSupplies): Promise<void> {
  for (const file of fileBodiesOf(item)) {
    const { id, name } = file.vornFile ?? {};
    if (id) file.src = await fetchUpload({ id, name: name || id });
  }
  const type = item.request?.body?.mode === 'file' && impliedContentType(item);
  if (type) item.request!.header = [...(item.request!.header ?? []), { key: 'Content-Type', value: type }];
}

/** The runner knows "{{name}}" only; "{{@name}}" is the same variable. */
const withPlainReferences = (collection: PostmanCollection): PostmanCollection =>
  JSON.parse(JSON.stringify(collection).replace(/\{\{@([^{}"]+)\}\}/g, '{{$1}}'));
