import type { DatabaseQueryMongoDbOperation } from '../../../api/models/index.ts';

/** A query to a MongoDB database is one operation, kept as JSON. */
export type MongoOperation = Partial<DatabaseQueryMongoDbOperation>;
export type MongoMethod = DatabaseQueryMongoDbOperation['method'];

interface MongoSections {
  showFilter?: boolean;
  showDocuments?: boolean;
  showOptions?: boolean;
  /** The documents are new ones, and not what becomes of others. */
  isInsert?: boolean;
}

const reads: MongoSections = { showFilter: true, showOptions: true };
const changes: MongoSections = { showFilter: true, showDocuments: true, showOptions: true };
const inserts: MongoSections = { showDocuments: true, showOptions: true, isInsert: true };

/** What each method takes, the usual ones first. */
export const mongoMethods: Record<MongoMethod, MongoSections> = {
  find: reads,
  find_one: reads,
  count: reads,
  distinct: reads,
  insert_one: inserts,
  insert_many: inserts,
  update_one: changes,
  update_many: changes,
  replace_one: changes,
  delete_one: reads,
  delete_many: reads,
  collection_list: {},
  collection_create: { showOptions: true },
  collection_delete: {},
};

const emptyTexts = ['{}', '[]', '""'];
const isEmpty = (part: unknown) => part === undefined || emptyTexts.includes(JSON.stringify(part));

/** A saved query shows only the sections that say something. */
export function getMongoQuerySections(
  hasSavedQuery: boolean,
  { filter, documents, options }: MongoOperation,
  defaults: MongoSections,
): Required<MongoSections> {
  const shows = (isUsual: boolean | undefined, part: unknown) =>
    Boolean(isUsual && !(hasSavedQuery && isEmpty(part)));
  return {
    showFilter: shows(defaults.showFilter, filter),
    showDocuments: shows(defaults.showDocuments, documents),
    showOptions: shows(defaults.showOptions, options),
    isInsert: defaults.isInsert ?? false,
  };
}

/** Anything else than an operation, such as SQL from another database, is none yet. */
export function parseMongoOperation(text: string): MongoOperation {
  try {
    const parsed = JSON.parse(text);
    return parsed?.method ? parsed : {};
  } catch {
    return {};
  }
}
