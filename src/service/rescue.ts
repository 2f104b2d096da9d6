import { closeSync, existsSync, fstatSync, ftruncateSync, openSync, readSync, renameSync } from 'node:fs';
import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';
import { Records } from './records.ts';

/** What the database says of a file that is damaged, and of one that is none of its own. */
const damaged: readonly number[] = [11, 26];
/** Of a code; the rest tells which part of the file it is. */
const kindOfError = 0xff;
/** A database has a journal and its index beside it. */
const parts = ['', '-wal', '-shm'];
/** So many rows in a row that cannot be read are the end. */
const longestGap = 10_000;

/** The records of a file. Of a damaged one, those that can still be read; the file itself is kept beside them. */
export function openRecords(path: string): Records {
  if (isSound(path)) return new Records(path);
  const kept = path.replace(/(\.\w+)?$/, `-damaged-${new Date().toISOString().replaceAll(':', '-')}$1`);
  for (const part of parts) if (existsSync(path + part)) renameSync(path + part, kept + part);
  const records = new Records(path);
  const count = records.takeOver(readableRows(kept));
  console.error(
    `The data of the local service was damaged. ${count} of its records could be read and are there as before. The damaged file is kept as ${kept}.`,
  );
  return records;
}

function isSound(path: string): boolean {
  if (!existsSync(path)) return true;
  let database: DatabaseSync | undefined;
  try {
    database = new DatabaseSync(path);
    return database.prepare('PRAGMA quick_check(1)').get()?.quick_check === 'ok';
  } catch (error) {
    if (damaged.includes(Number(Object(error).errcode) & kindOfError)) return false;
    throw error;
  } finally {
    database?.close();
  }
}

/** Nothing is read of a database that is shorter than its head says. What is missing is filled with nothing. */
function fillUp(path: string): void {
  const head = Buffer.alloc(32);
  const file = openSync(path, 'r+');
  try {
    readSync(file, head, 0, head.length, 0);
    const length = head.readUInt16BE(16) * head.readUInt32BE(28);
    if (head.toString('latin1').startsWith('SQLite') && fstatSync(file).size < length)
      ftruncateSync(file, length);
  } finally {
    closeSync(file);
  }
}

/** One by one: a row that cannot be read costs no other one. */
function* readableRows(path: string): Generator<Record<string, SQLInputValue>> {
  fillUp(path);
  const database = new DatabaseSync(path);
  try {
    const statement = database.prepare('SELECT * FROM records WHERE rowid = ?');
    for (let row = 1, last = 0; row - last <= longestGap; row++) {
      const found = readRow(statement, row);
      if (!found) continue;
      last = row;
      yield found;
    }
  } catch {
    // Not even its list of tables can be read.
  } finally {
    database.close();
  }
}

/** Of a record with a hole in it nothing is left. */
function readRow(statement: StatementSync, row: number): Record<string, SQLInputValue> | undefined {
  try {
    const found = statement.get(row) as Record<string, SQLInputValue> | undefined;
    if (found) JSON.parse(String(found.data));
    return found;
  } catch {
    return undefined;
  }
}
