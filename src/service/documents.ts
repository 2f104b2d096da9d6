/*
 * Runs document-database operations, given as JSON text, on top of SQLite. `runOperation` opens
 * the store, fills parameters into the parsed text and passes the operation to `carryOut`, or goes
 * to `describe` for the schema. SQLite only narrows by collection: filters are applied in memory
 * to the parsed documents, and changes write whole documents back. Whatever rows come out are
 * finally described as columns with types, since documents need not share their fields.
 */
import { randomBytes } from 'node:crypto';
import type { DatabaseSync } from 'node:sqlite';
import { type Document, fits, updated, valueAt } from './document-filter.ts';

/** What a database of documents begins with. */
const samples: Record<string, Document[]> = {
  customers: [
    { _id: 1, name: 'Ada Park', email: 'ada@example.test', address: { city: 'Kyoto' } },
    { _id: 2, name: 'Ben Ito', email: 'ben@example.test', address: { city: 'Lyon' } },
  ],
  orders: [
    { _id: 1, customer: 1, total: 20.5, status: 'paid', items: ['coffee', 'tea'] },
    { _id: 2, customer: 1, total: 9.9, status: 'open', items: ['tea'] },
    { _id: 3, customer: 2, total: 120, status: 'paid', items: ['bicycle repair'] },
  ],
};

/**
 * Comes straight from parsed JSON, so everything may be missing; `carryOut` puts in the defaults.
 * A missing method becomes an empty text and ends in the error for unknown methods.
 */
interface Operation {
  method?: string;
  collection?: string;
  filter?: Document;
  documents?: Document | Document[];
  options?: { limit?: number; skip?: number; sort?: Record<string, number>; upsert?: boolean; key?: string };
}

/**
 * Reads leave `affected` out, and `runOperation` then reports 0.
 */
interface Outcome {
  rows: Document[];
  affected?: number;
}

const newId = () => randomBytes(12).toString('hex');

/** The collections of one database, each document as JSON text in a row. */
class Documents {
  constructor(private readonly database: DatabaseSync) {
    // The `documents` table is the sign that the samples were written once. Without this check,
    // each new `Documents` would try to create the tables again.
    const isNew = !database.prepare("SELECT 1 FROM sqlite_schema WHERE name = 'documents'").get();
    if (!isNew) return;
    // Tables and samples share one transaction. If the process ends halfway, SQLite keeps neither,
    // and the next start begins from nothing instead of taking half the samples for a finished
    // database.
    database.exec(`BEGIN; CREATE TABLE collections (name TEXT PRIMARY KEY);
      CREATE TABLE documents (id INTEGER PRIMARY KEY, collection TEXT NOT NULL, data TEXT NOT NULL)`);
    for (const [name, documents] of Object.entries(samples))
      for (const each of documents) this.insert(name, each);
    database.exec('COMMIT');
  }

  names(): string[] {
    return this.database
      .prepare('SELECT name FROM collections ORDER BY name')
      .all()
      .map(({ name }) => String(name));
  }

  create(name: string): void {
    this.database.prepare('INSERT OR IGNORE INTO collections VALUES (?)').run(name);
  }

  drop(name: string): void {
    this.database.prepare('DELETE FROM documents WHERE collection = ?').run(name);
    this.database.prepare('DELETE FROM collections WHERE name = ?').run(name);
  }

  /**
   * Reads and parses the whole collection before filtering, in the order of insertion. `row` is
   * the SQLite id that `write` and `remove` need; it has nothing to do with the document's own
   * `_id`.
   */
  find(name: string, filter: Document): { row: number; document: Document }[] {
    return this.database
      .prepare('SELECT id, data FROM documents WHERE collection = ? ORDER BY id')
      .all(name)
      .map(({ id, data }) => ({ row: Number(id), document: JSON.parse(String(data)) as Document }))
      .filter(({ document }) => fits(document, filter));
  }

  insert(name: string, given: Document): Document {
    // Inserting into an unknown collection creates it, so that `names` lists it too. For a known
    // one this changes nothing.
    this.create(name);
    // The given fields come last, so an `_id` of the caller's replaces the new one.
    const document = { _id: newId(), ...given };
    this.database
      .prepare('INSERT INTO documents (collection, data) VALUES (?, ?)')
      .run(name, JSON.stringify(document));
    return document;
  }

  write(row: number, document: Document): void {
    this.database.prepare('UPDATE documents SET data = ? WHERE id = ?').run(JSON.stringify(document), row);
  }

  remove(row: number): void {
    this.database.prepare('DELETE FROM documents WHERE id = ?').run(row);
  }
}

/**
 * Takes one document or a list. Nothing at all becomes one empty document, so an insert without
 * documents stores one that has just an `_id`; an empty list stays empty.
 */
const listOf = (documents: Operation['documents']): Document[] => [documents ?? {}].flat();

function carryOut(
  store: Documents,
  { method = '', collection = '', filter = {}, documents, options = {} }: Operation,
): Outcome {
  const found = () => store.find(collection, filter);
  // The matches are collected before the first write, so a document that fits again after its
  // change is not changed twice. When nothing matches and `upsert` is set, `next` is applied to an
  // empty document and the result is inserted, which counts as 1 affected.
  const change = (count: number, next: (document: Document) => Document): Outcome => {
    const meant = found().slice(0, count);
    for (const { row, document } of meant) store.write(row, next(document));
    if (!meant.length && options.upsert) store.insert(collection, next({}));
    return { rows: [], affected: meant.length || Number(options.upsert ?? false) };
  };
  const remove = (count: number): Outcome => {
    const meant = found().slice(0, count);
    for (const { row } of meant) store.remove(row);
    return { rows: [], affected: meant.length };
  };
  const [first = {}] = listOf(documents);
  switch (method) {
    case 'find':
    case 'find_one': {
      const sorted = Object.entries(options.sort ?? {}).reduceRight(
        (all, [path, direction]) =>
          all.toSorted(
            (a, b) => direction * ((valueAt(a, path) as number) > (valueAt(b, path) as number) ? 1 : -1),
          ),
        found().map(({ document }) => document),
      );
      const start = options.skip ?? 0;
      // `||` lets a limit of 0 mean no limit, as in MongoDB. With 3 rows, `skip` 1 and limit 0,
      // the slice goes from 1 to 4 and gives 2 rows.
      const limit = method === 'find_one' ? 1 : options.limit || sorted.length;
      return { rows: sorted.slice(start, start + limit) };
    }
    case 'count':
      return { rows: [{ count: found().length }] };
    case 'distinct': {
      const { key = '_id' } = options;
      // Missing and null values drop out, and lists are taken apart: `items` of the sample orders
      // gives coffee, tea and bicycle repair.
      const values = found().flatMap(({ document }) => valueAt(document, key) ?? []);
      return { rows: [...new Set(values)].map(value => ({ [key]: value })) };
    }
    case 'insert_one':
    case 'insert_many': {
      const inserted = listOf(documents).map(each => store.insert(collection, each));
      return { rows: inserted.map(({ _id }) => ({ _id })), affected: inserted.length };
    }
    case 'update_one':
      return change(1, document => updated(document, first));
    case 'update_many':
      // Slicing up to infinity keeps all the matches, so one and many share the same code.
      return change(Number.POSITIVE_INFINITY, document => updated(document, first));
    case 'replace_one':
      // The replaced document keeps its `_id` unless the new one brings its own. The default
      // serves an upsert, where there is no old document.
      return change(1, ({ _id = newId() }) => ({ _id, ...first }));
    case 'delete_one':
      return remove(1);
    case 'delete_many':
      return remove(Number.POSITIVE_INFINITY);
    case 'collection_list':
      return { rows: store.names().map(name => ({ name })) };
    case 'collection_create':
      store.create(collection);
      return { rows: [], affected: 1 };
    case 'collection_delete':
      store.drop(collection);
      return { rows: [], affected: 1 };
    default:
      throw new Error(`The sample database does not know "${method}".`);
  }
}

/** A row for each field of each collection. */
function describe(store: Documents): Outcome {
  const rows = store.names().flatMap(table_name => {
    const all = store.find(table_name, {}).map(({ document }) => document);
    // Documents have no declared schema, so the columns are the fields found in any of them, typed
    // by the first document that has the field. An empty collection gives no rows.
    return [...new Set(all.flatMap(Object.keys))].map(column_name => ({
      table_name,
      column_name,
      data_type: typeof all.find(document => document[column_name] !== undefined)?.[column_name],
    }));
  });
  return { rows };
}

/** Runs an operation, as JSON, on a database of documents. A text that is just ":name" stands for that parameter. */
export function runOperation(database: DatabaseSync, text: string, parameters: Record<string, unknown>) {
  const store = new Documents(database);
  // `JSON.parse` calls this for each value. Only a whole text is replaced, and the parameter keeps
  // its type: with id 7, ":id" becomes the number 7, while "no :id" stays as it is.
  const filled = (_: string, value: unknown) =>
    typeof value === 'string' && value.startsWith(':') && Object.hasOwn(parameters, value.slice(1))
      ? parameters[value.slice(1)]
      : value;
  const { rows, affected = 0 } =
    text === 'get_schema' ? describe(store) : carryOut(store, JSON.parse(text, filled));
  // Rows can differ in their fields, so the names are gathered from all of them, in the order in
  // which they first appear.
  const names = [...new Set(rows.flatMap(Object.keys))];
  return {
    columns: names.map(name => ({ name, type: typeOf(rows.find(row => row[name] !== undefined)?.[name]) })),
    rows,
    metadata: { row_count: rows.length, column_count: names.length, rows_affected: affected },
  };
}

/**
 * `typeof` alone would call both null and lists "object".
 */
const typeOf = (value: unknown) => (value === null ? 'null' : Array.isArray(value) ? 'array' : typeof value);
