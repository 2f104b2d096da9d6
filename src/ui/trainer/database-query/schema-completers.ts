import type { Ace } from 'ace-builds';
import type { Schema } from './use-schema.ts';

/** Behind a table's name and a dot its columns are offered, elsewhere all names of the database. `kind` says what a table is. */
export function completersOf(schema: Schema, kind: string): Ace.Completer[] {
  if (!schema.size) return [];
  const word = (value: string, meta: string) => ({ value, meta, score: 1000 });
  const columnsOf = (table: string) => (schema.get(table) ?? []).map(name => word(name, table));
  const tables = [...schema.keys()];
  const all = [...tables.map(name => word(name, kind)), ...tables.flatMap(columnsOf)];
  return [
    {
      triggerCharacters: ['.'],
      getCompletions: (_editor, session, { row, column }, _prefix, done) => {
        const [, table = ''] = /([\w$]+)["`\]]?\.\w*$/.exec(session.getLine(row).slice(0, column)) ?? [];
        done(null, schema.has(table) ? columnsOf(table) : all);
      },
    },
  ];
}
