/*
 * Describes the kinds of records as data, in the form that addCollection turns into routes: paths,
 * required fields, filters and hooks. A list request runs the filters whose key has a value in the
 * query, and a record must pass all of them. Kinds with rules of their own bring them along as
 * hooks.
 */
import { mailboxes } from '../mailboxes.ts';
import type { StoredRecord } from '../records.ts';
import { branches } from './branches.ts';
import type { Collection } from './collection.ts';
import { showAppFile } from './mobile-devices.ts';

/**
 * "wanted" holds the values given for the key and is not empty, as addCollection skips filters
 * without a value.
 */
type Filter = (record: StoredRecord, wanted: string[]) => boolean;

/**
 * Several values widen the choice: "deployment_id=a&deployment_id=b" finds the records of both.
 */
const isOneOf =
  (field: string): Filter =>
  (record, wanted) =>
    wanted.includes(String(record[field]));

/**
 * A record without the field counts as false, so "reusable=false" finds it too. Only the first
 * value is looked at.
 */
const isSet =
  (field: string): Filter =>
  (record, [wanted]) =>
    String(record[field] ?? false) === wanted;

/**
 * A label may be an object with a name or a plain text. Records without labels have none that
 * fits, so "exclude_labels" keeps them.
 */
const hasLabel: Filter = ({ labels }, wanted) =>
  Array.isArray(labels) && labels.some(label => wanted.includes(label?.name ?? label));

/** Scripts name their snippets, flows of requests list them. */
const snippetsOf = ({ script, snippet_references }: StoredRecord): string[] => [
  ...[...String(script ?? '').matchAll(/"snippetId": ?"([^"]+)"/g)].map(([, id]) => id!),
  ...(Array.isArray(snippet_references) ? snippet_references.map(({ id }) => String(id)) : []),
];

/**
 * The kind is also the name under which records are stored and part of the recovery path, as in
 * "/recover/flow/:id", so it cannot be renamed here alone.
 */
export const collections: Collection[] = [
  {
    kind: 'test',
    list: '/test/journeys',
    item: '/test/journey/:id',
    listKey: 'journeys',
    required: ['name'],
    // The trainer names the system of the devices, and no kind.
    complete: test => (test.mobile_platform ? { test_type: 'mobile', ...test } : test),
    filters: { include_labels: hasLabel, exclude_labels: (record, wanted) => !hasLabel(record, wanted) },
  },
  {
    kind: 'flow',
    list: '/flows',
    item: '/flows/:id',
    listKey: 'flows',
    required: ['flow_type'],
    filters: {
      flow_type: isOneOf('flow_type'),
      reusable: isSet('reusable'),
      // Compared as text: a flow with a snippet gives "true", one without gives "false".
      has_snippet: (flow, [wanted]) => String(snippetsOf(flow).length > 0) === wanted,
      snippetId: (flow, wanted) => snippetsOf(flow).some(id => wanted.includes(id)),
    },
  },
  {
    kind: 'runPolicy',
    list: '/schedule/runPolicy',
    item: '/schedule/runPolicy/:id',
    listKey: 'run_policies',
    required: ['name'],
    filters: { deployment_id: isOneOf('deployment_id') },
  },
  branches,
  {
    kind: 'application',
    list: '/applications',
    item: '/applications/:id',
    listKey: 'applications',
    required: ['name'],
  },
  {
    kind: 'environment',
    list: '/environments',
    item: '/environments/:id',
    listKey: 'environments',
    required: ['name'],
  },
  {
    kind: 'credentials',
    list: '/credentials',
    item: '/credentials/:id',
    listKey: 'credentials',
    required: ['name'],
  },
  {
    kind: 'deployment',
    list: '/deployments',
    item: '/deployments/:id',
    listKey: 'deployments',
    filters: { application_id: isOneOf('application_id'), environment_id: isOneOf('environment_id') },
  },
  {
    kind: 'snippet',
    list: '/snippets',
    item: '/snippets/:id',
    listKey: 'snippets',
    required: ['name'],
    filters: { snippet_type: isOneOf('snippet_type'), reusable: isSet('reusable') },
  },
  {
    kind: 'dataTable',
    list: '/dataTables',
    item: '/dataTables/:id',
    listKey: 'dataTables',
    required: ['name'],
    ownFields: ['scenario_ids', 'variables'],
  },
  {
    kind: 'fileUpload',
    list: '/fileUploads',
    item: '/fileUploads/:id',
    listKey: 'fileUploads',
  },
  {
    kind: 'mobileAppFile',
    list: '/mobileAppFiles',
    item: '/mobileAppFiles/:id',
    listKey: 'mobile_app_files',
    required: ['name'],
    // A record's own "version" is its ETag and is compared with "if-match", so the app's version
    // moves to "app_version": a given "2.1" is stored there. This happens on creation only, not on
    // PATCH or PUT.
    complete: ({ version, ...file }) => ({ ...file, app_version: version }),
    shown: showAppFile,
  },
  {
    kind: 'databaseConnection',
    list: '/databaseConnections',
    item: '/databaseConnections/:id',
    listKey: 'database_connections',
    required: ['name'],
  },
  mailboxes,
  {
    kind: 'executionInput',
    list: '/executionInputs',
    item: '/executionInputs/:id',
    listKey: 'execution_inputs',
    required: ['context_id'],
    filters: { context_id: isOneOf('context_id') },
  },
];
