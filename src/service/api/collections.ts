import { mailboxes } from '../mailboxes.ts';
import type { StoredRecord } from '../records.ts';
import type { Collection } from './collection.ts';

const equals = (field: string) => (record: StoredRecord, wanted: string) => String(record[field]) === wanted;

const hasLabel = ({ labels }: StoredRecord, wanted: string) =>
  Array.isArray(labels) && labels.some(label => (label?.name ?? label) === wanted);

export const collections: Collection[] = [
  {
    kind: 'test',
    list: '/test/journeys',
    item: '/test/journey/:id',
    listKey: 'journeys',
    required: ['name'],
    filters: { include_labels: hasLabel, exclude_labels: (record, wanted) => !hasLabel(record, wanted) },
  },
  {
    kind: 'flow',
    list: '/flows',
    item: '/flows/:id',
    listKey: 'flows',
    required: ['flow_type'],
    filters: { flow_type: equals('flow_type'), reusable: equals('reusable') },
  },
  {
    kind: 'runPolicy',
    list: '/schedule/runPolicy',
    item: '/schedule/runPolicy/:id',
    listKey: 'run_policies',
    required: ['name'],
  },
  {
    kind: 'branch',
    list: '/branch',
    item: '/branch/:id',
    listKey: 'branches',
    required: ['name'],
    filters: { status: equals('status') },
  },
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
  { kind: 'deployment', list: '/deployments', item: '/deployments/:id', listKey: 'deployments' },
  { kind: 'snippet', list: '/snippets', item: '/snippets/:id', listKey: 'snippets', required: ['name'] },
  {
    kind: 'dataTable',
    list: '/dataTables',
    item: '/dataTables/:id',
    listKey: 'dataTables',
    required: ['name'],
  },
  {
    kind: 'fileUpload',
    list: '/fileUploads',
    item: '/fileUploads/:id',
    listKey: 'fileUploads',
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
    filters: { context_id: equals('context_id') },
  },
];
