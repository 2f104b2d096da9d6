import { randomUUID } from 'node:crypto';
import { DatabaseSync, type SQLInputValue } from 'node:sqlite';

/** A record as the REST API shows it. */
export interface StoredRecord {
  id: string;
  invariant_id: string;
  version: number;
  /** The record's workspace. Some callers know it under the one name, some under the other. */
  organization_id?: string;
  workspace_id?: string | undefined;
  created_time: number;
  last_updated_time: number;
  [field: string]: unknown;
}

export const baseBranch = 'master';

export interface BranchPlace {
  name: string;
  isHidden?: boolean;
}

interface Row {
  data: string;
  /** The versions by branch, as JSON text. */
  tags: string;
  place: number;
}

/** Which records are read, and from where on. */
export interface Reading {
  workspace?: string | undefined;
  branch?: string;
  /** The test of a run, the data table of a row. */
  owner?: string;
  /** The last one comes first. */
  isReversed?: boolean;
  /** Only those behind this place of a reading before. */
  after?: number;
}

/** Looked up by an index, which a query finds when it says it in just these words. */
const owner = `coalesce(data ->> '$.table_id', data ->> '$.test_id')`;

/** The entity that an `id` or `invariant_id` names. With an OR, the database would walk through the whole kind. */
const ofEntity =
  'kind = ? AND invariant_id IN (SELECT invariant_id FROM records WHERE kind = ? AND id = ? UNION ALL SELECT ?)';
const entity = (kind: string, id: string) => [kind, kind, id, id];

/** A branch has its own records, and the base branch's of what it has not changed. */
function rowsOf(kind: string, reading: Reading): { from: string; values: (string | number)[] } {
  const { workspace, branch = baseBranch, owner: wantedOwner, isReversed = false, after } = reading;
  const isElsewhere = branch !== baseBranch;
  const conditions: [condition: string, ...values: (string | number | undefined)[]][] = [
    ['kind = ?', kind],
    ['removed = 0'],
    // An owner has few records: the sign keeps the database from looking them up by their workspace instead.
    [`${wantedOwner ? '+' : ''}workspace = ?`, workspace],
    [`${owner} = ?`, wantedOwner],
    [`rowid ${isReversed ? '<' : '>'} ?`, after],
    isElsewhere
      ? [`(branch = ? OR branch = ? AND NOT EXISTS (${ownOnBranch}))`, branch, baseBranch, branch]
      : ['branch = ?', baseBranch],
  ];
  const wanted = conditions.filter(([, ...values]) => !values.includes(undefined));
  return {
    from: `FROM records WHERE ${wanted.map(([condition]) => condition).join(' AND ')}
      ORDER BY rowid ${isReversed ? 'DESC' : 'ASC'}`,
    values: wanted.flatMap(([, ...values]) => values as (string | number)[]),
  };
}

const ownOnBranch = `SELECT 1 FROM records AS own WHERE own.kind = records.kind
  AND own.invariant_id = records.invariant_id AND own.branch = ? AND own.removed = 0`;

/** Every record tells all branches on which its entity has one. */
const columns = `data, (
  SELECT json_group_object(branch, version) FROM records AS own
  WHERE own.kind = records.kind AND own.invariant_id = records.invariant_id AND own.removed = 0
) AS tags`;

const toRecord = (row: Row): StoredRecord => {
  const record = JSON.parse(row.data) as StoredRecord;
  return { ...record, workspace_id: record.organization_id, source_control_tags: JSON.parse(row.tags) };
};

/**
 * All records of the service in one table. An entity keeps its `invariant_id` on every branch; each branch on
 * which it was changed has a record of its own, and the others read the base branch's.
 */
export class Records {
  private readonly database: DatabaseSync;

  constructor(path: string) {
    this.database = new DatabaseSync(path);
    this.database.exec(`
      PRAGMA journal_mode = WAL;
      PRAGMA foreign_keys = ON;
      CREATE TABLE IF NOT EXISTS records (
        kind TEXT NOT NULL, invariant_id TEXT NOT NULL, branch TEXT NOT NULL, id TEXT NOT NULL,
        workspace TEXT, version INTEGER NOT NULL, removed INTEGER NOT NULL DEFAULT 0, data TEXT NOT NULL,
        PRIMARY KEY (kind, invariant_id, branch)
      ) STRICT;
      CREATE INDEX IF NOT EXISTS records_by_id ON records (kind, id);
      CREATE INDEX IF NOT EXISTS records_by_workspace ON records (kind, workspace);
      CREATE INDEX IF NOT EXISTS records_by_owner ON records (kind, ${owner});
    `);
  }

  close() {
    this.database.close();
  }

  /** The state of all records: another one after each change, by this service or one that shares the file. */
  get state(): string {
    const read = (query: string) => Object.values(this.database.prepare(query).get()!);
    return [...read('SELECT total_changes()'), ...read('PRAGMA data_version')].join();
  }

  /** All that `work` writes is there afterwards, or nothing of it, whenever the service ends. */
  transaction<T>(work: () => T): T {
    if (this.database.isTransaction) return work();
    this.database.exec('BEGIN IMMEDIATE');
    try {
      const result = work();
      this.database.exec('COMMIT');
      return result;
    } catch (error) {
      if (this.database.isTransaction) this.database.exec('ROLLBACK');
      throw error;
    }
  }

  /** Rows of another file of records. Tells how many there were. */
  takeOver(rows: Iterable<Record<string, SQLInputValue>>): number {
    const names = ['kind', 'invariant_id', 'branch', 'id', 'workspace', 'version', 'removed', 'data'];
    const places = names.map(() => '?').join(', ');
    const statement = this.database.prepare(
      `INSERT OR IGNORE INTO records (${names.join(', ')}) VALUES (${places})`,
    );
    return this.transaction(() => {
      let count = 0;
      for (const row of rows) count += Number(statement.run(...names.map(name => row[name]!)).changes);
      return count;
    });
  }

  /** By `id` or `invariant_id`; the branch's own record first, else the base branch's. */
  find(kind: string, id: string, branch = baseBranch): StoredRecord | undefined {
    return this.first(
      `${ofEntity} AND removed = 0 AND branch IN (?, ?) ORDER BY branch = ? DESC`,
      ...entity(kind, id),
      ...[branch, baseBranch, branch],
    );
  }

  /** The record of that very `id`, whichever branch it is on, else any of the entity's. */
  findVersion(kind: string, id: string): StoredRecord | undefined {
    return this.first(`${ofEntity} AND removed = 0 ORDER BY id = ? DESC`, ...entity(kind, id), id);
  }

  private first(condition: string, ...values: string[]): StoredRecord | undefined {
    const query = `SELECT ${columns} FROM records WHERE ${condition} LIMIT 1`;
    const row = this.database.prepare(query).get(...values) as unknown as Row | undefined;
    return row && toRecord(row);
  }

  list(kind: string, workspace?: string, branch = baseBranch): StoredRecord[] {
    return [...this.read(kind, { workspace, branch })].map(({ record }) => record);
  }

  /** One after the other, each with its place: whoever needs a few reads no more of them. */
  *read(kind: string, reading: Reading = {}): Generator<{ record: StoredRecord; place: number }> {
    const { from, values } = rowsOf(kind, reading);
    const query = this.database.prepare(`SELECT ${columns}, records.rowid AS place ${from}`);
    for (const row of query.iterate(...values)) {
      const { place } = row as unknown as Row;
      yield { record: toRecord(row as unknown as Row), place };
    }
  }

  /** Fields of all records of a kind, each an expression over the record's `data`, without reading the rest of it. */
  readFields(kind: string, fields: Record<string, string>, reading: Reading): Record<string, unknown>[] {
    const { from, values } = rowsOf(kind, reading);
    const named = Object.entries(fields).map(([name, field]) => `${field} AS ${name}`);
    return this.database.prepare(`SELECT id, invariant_id, ${named.join(', ')} ${from}`).all(...values);
  }

  listWithRemoved(kind: string): StoredRecord[] {
    const rows = this.database.prepare(`SELECT ${columns} FROM records WHERE kind = ?`).all(kind);
    return (rows as unknown as Row[]).map(toRecord);
  }

  /** Removed records count: they can come back. */
  isTaken(kind: string, id: string): boolean {
    const taken = this.database.prepare(`SELECT 1 FROM records WHERE ${ofEntity}`);
    return taken.get(...entity(kind, id)) !== undefined;
  }

  create(kind: string, fields: object, branch = baseBranch): StoredRecord {
    const now = Date.now();
    const given = fields as Partial<StoredRecord>;
    const id = given.id || randomUUID();
    return this.write(kind, branch, {
      ...given,
      id,
      invariant_id: given.invariant_id || id,
      version: 1,
      created_time: given.created_time ?? now,
      last_updated_time: now,
    });
  }

  /** Changes these fields of the record and keeps the others. */
  update(kind: string, current: StoredRecord, fields: object, branch = baseBranch): StoredRecord {
    return this.replace(kind, current, { ...current, ...fields }, branch);
  }

  /** On a branch that has no record of its own yet, the change makes one and leaves the base branch as it was. */
  replace(kind: string, current: StoredRecord, fields: object, branch = baseBranch): StoredRecord {
    const own = this.database
      .prepare('SELECT id FROM records WHERE kind = ? AND invariant_id = ? AND branch = ?')
      .get(kind, current.invariant_id, branch) as { id: string } | undefined;
    return this.write(kind, branch, {
      ...fields,
      id: own?.id ?? randomUUID(),
      invariant_id: current.invariant_id,
      created_time: current.created_time,
      version: current.version + 1,
      last_updated_time: Date.now(),
    });
  }

  remove(kind: string, record: StoredRecord) {
    this.mark(kind, record.invariant_id, true);
  }

  findRemoved(kind: string, id: string): StoredRecord | undefined {
    const condition = `${ofEntity} AND removed = 1 ORDER BY branch = ? DESC`;
    return this.first(condition, ...entity(kind, id), baseBranch);
  }

  recover(kind: string, record: StoredRecord): StoredRecord {
    this.mark(kind, record.invariant_id, false);
    return this.findVersion(kind, record.id)!;
  }

  /** What a workspace has on one branch is on another from now on. Nothing is found on a branch that is `hidden`. */
  moveBranch(workspace: string, from: BranchPlace, to: BranchPlace) {
    const hidden = Number(to.isHidden ?? false) - Number(from.isHidden ?? false);
    this.database
      .prepare(
        'UPDATE OR REPLACE records SET branch = ?, removed = removed + ? WHERE workspace = ? AND branch = ?',
      )
      .run(to.name, 2 * hidden, workspace, from.name);
  }

  /** Nothing of it is left. */
  erase(kind: string, record: StoredRecord) {
    this.database
      .prepare('DELETE FROM records WHERE kind = ? AND invariant_id = ?')
      .run(kind, record.invariant_id);
  }

  private mark(kind: string, invariantId: string, removed: boolean) {
    this.database
      .prepare('UPDATE records SET removed = ? WHERE kind = ? AND invariant_id = ?')
      .run(removed ? 1 : 0, kind, invariantId);
  }

  private write(kind: string, branch: string, record: StoredRecord): StoredRecord {
    this.database
      .prepare(
        `INSERT INTO records (kind, invariant_id, branch, id, workspace, version, data) VALUES (?, ?, ?, ?, ?, ?, ?)
         ON CONFLICT (kind, invariant_id, branch) DO UPDATE SET
           id = excluded.id, workspace = excluded.workspace, version = excluded.version, data = excluded.data, removed = 0`,
      )
      .run(
        kind,
        record.invariant_id,
        branch,
        record.id,
        record.organization_id ?? null,
        record.version,
        JSON.stringify(record),
      );
    return this.findVersion(kind, record.id)!;
  }
}
