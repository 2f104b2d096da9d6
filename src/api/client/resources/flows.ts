/*
 * Declares the endpoints for flows and for the reusable snippets of code that flows can refer to.
 * FlowTypeEnum is the one model import that exists at run time; the others are marked as types and
 * are erased. Both tables follow the same course: create, read, list versions, query, recover,
 * remove and patch. Several entries also take a branch, so the same id can be read or changed in
 * the context of one branch.
 */
import {
  type EntityStepIds,
  type Flow,
  type FlowQueryResult,
  FlowTypeEnum,
  type FlowUpdate,
  type FlowVariantVersionQueryResult,
  type GenerateCodeRequest,
  type GenerateCodeResult,
  type QueryEntityByTaskParameters,
  type ReextractSelectorsResponse,
  type Snippet,
  type SnippetQueryResult,
  type StepElementQueryResult,
  type VariantVersionQueryResult,
} from '../../models/index.ts';
import { body, del, get, ifMatch, need, page, patch, post, put } from '../operation.ts';
import { resource } from '../resource.ts';

/**
 * An alias for the model's own enum object, not a copy, so a flow type added there is accepted
 * here without another edit.
 */
export const QueryFlowsFlowTypeEnum = FlowTypeEnum;

/**
 * getFlowVersion puts a free value where its neighbours have a fixed word: id f1 with version
 * metadata would give /flows/f1/metadata, the path of getFlowMetadata. Parameter names mix styles,
 * as in snippetId beside flow_type, and must be kept exactly since they are the names sent. The
 * two metadata entries declare no result model, and the metadata body has no type argument.
 * batchPutFlows works on the collection path, so its flows are identified in the body, not in the
 * URL.
 */
export const { FlowApi, FlowApiFactory, FlowApiFetchParamCreator, FlowApiFp } = resource('FlowApi', {
  batchPutFlows: put('/flows', body<FlowUpdate>('flowUpdate'), 'branch', 'force').answers<FlowUpdate>(),
  createFlow: post('/flows', body<Flow>('flow'), 'branch').answers<Flow>(),
  getFlow: get('/flows/{id}', 'sourceControlTag').answers<Flow>(),
  getFlowElements: get('/flows/{id}/elements', need('environment_id')).answers<StepElementQueryResult>(),
  getFlowMetadata: get('/flows/{id}/metadata'),
  getFlowVersion: get('/flows/{id}/{version}').answers<Flow>(),
  getStepIdsInFlowByTestRun: get(
    '/flows/{flow_invariant_id}/stepIds',
    need('journey_run_ids'),
  ).answers<EntityStepIds>(),
  listFlowVersions: get('/flows/{id}/version').answers<FlowVariantVersionQueryResult>(),
  queryFlows: get(
    '/flows',
    need('workspace_id'),
    'flow_type',
    'reusable',
    'has_snippet',
    'snippetId',
    'branch',
    'resolvable_on_branch',
    ...page,
  ).answers<FlowQueryResult>(),
  queryFlowsByTask: post(
    '/flows/references/task',
    need('workspace_id'),
    body<QueryEntityByTaskParameters>('queryEntityByTaskParameters'),
  ).answers<FlowQueryResult>(),
  recoverFlow: post('/recover/flow/{id}').answers<Flow>(),
  reextractFlowSelectors: post(
    '/flows/{id}/selectors',
    'dry_run',
    'branch',
  ).answers<ReextractSelectorsResponse>(),
  removeFlow: del('/flows/{id}').response(),
  updateFlow: patch('/flows/{id}', body<Flow>('flow'), 'branch', ifMatch, 'force').answers<Flow>(),
  updateFlowMetadata: patch('/flows/{id}/metadata', body('flowMetadata'), ifMatch),
});

/**
 * Reading and patching a snippet accept a branch, but creating and querying don't. generateCode
 * sits on a fixed path below /snippets and has its own request and result models, so it takes no
 * snippet id in the URL.
 */
export const { SnippetApi, SnippetApiFactory, SnippetApiFetchParamCreator, SnippetApiFp } = resource(
  'SnippetApi',
  {
    createSnippet: post('/snippets', body<Snippet>('snippet')).answers<Snippet>(),
    generateCode: post(
      '/snippets/generateCode',
      body<GenerateCodeRequest>('generateCodeRequest'),
    ).answers<GenerateCodeResult>(),
    getSnippet: get('/snippets/{id}', 'branch').answers<Snippet>(),
    listVersions: get('/snippets/{id}/version').answers<VariantVersionQueryResult>(),
    querySnippets: get(
      '/snippets',
      need('workspace_id'),
      'snippet_type',
      'reusable',
      ...page,
    ).answers<SnippetQueryResult>(),
    recoverSnippet: post('/recover/snippet/{id}').answers<Snippet>(),
    removeSnippet: del('/snippets/{id}').response(),
    updateSnippet: patch('/snippets/{id}', body<Snippet>('snippet'), 'branch', ifMatch).answers<Snippet>(),
  },
);
