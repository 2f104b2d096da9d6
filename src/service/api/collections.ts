import { randomUUID } from 'node:crypto';
import type { StoredRecord } from '../records.ts';
import type { Collection } from './collection.ts';

const equals = (field: string) => (record: StoredRecord, wanted: string) => String(record[field]) === wanted;

const hasLabel = (record: StoredRecord, wanted: string) =>
  ((record.labels as string[] | undefined) ?? []).includes(wanted);

const noDatabases = {
  metadata: { status: 'failed', error_message: 'The local service does not reach any databases.' },
};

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
    kind: 'scenario',
    list: '/dataTables/scenarios',
    item: '/dataTables/scenarios/:id',
    listKey: 'scenarios',
    filters: { data_table_id: equals('data_table_id') },
  },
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
    required: ['name'],
  },
  {
    kind: 'databaseConnection',
    list: '/databaseConnections',
    item: '/databaseConnections/:id',
    listKey: 'database_connections',
    required: ['name'],
  },
  {
    kind: 'databaseQueryExecution',
    list: '/databaseQueryExecutions',
    item: '/databaseQueryExecutions/:id',
    listKey: 'database_query_executions',
    required: ['database_connection_id'],
    prepare: execution => ({ ...execution, status: 'failure', result: noDatabases }),
  },
  {
    kind: 'mailbox',
    list: '/mailboxes',
    item: '/mailboxes/:id',
    listKey: 'mailboxes',
    // Only a new record tells its workspace.
    prepare: mailbox =>
      mailbox.organization_id
        ? { email_address: `${randomUUID().slice(0, 8)}@mail.example.test`, ...mailbox }
        : mailbox,
  },
  {
    kind: 'executionInput',
    list: '/executionInputs',
    item: '/executionInputs/:id',
    listKey: 'execution_inputs',
    required: ['context_id'],
    filters: { context_id: equals('context_id') },
  },
];
