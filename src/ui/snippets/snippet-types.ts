/*
 * Gives each snippet type its editor language, its starting script and the words completed while
 * typing. The code editor and the form look a type up by name, and completers are built on first
 * use and then kept in a map for the life of the module.
 */
import type { Ace } from 'ace-builds';
import type { EditorLanguage } from '../kit/code-editor/source-code-editor.tsx';
import {
  DEFAULT_API_SNIPPET_BODY,
  DEFAULT_JS_SNIPPET_BODY,
  DEFAULT_SQL_SNIPPET_BODY,
} from './script-text.ts';

interface SnippetKind {
  language: EditorLanguage;
  defaultBody: string;
  /** Offered while typing, each with what it means. */
  words: Record<string, string>;
}

const kinds: Record<string, SnippetKind> = {
  javascript: {
    language: 'javascript',
    defaultBody: DEFAULT_JS_SNIPPET_BODY,
    words: { 'inputs.variables': 'The variables of the test by name' },
  },
  sql: { language: 'sql', defaultBody: DEFAULT_SQL_SNIPPET_BODY, words: {} },
  postman: {
    language: 'javascript',
    defaultBody: DEFAULT_API_SNIPPET_BODY,
    words: {
      'pm.test': 'A check with a name',
      'pm.response': 'What the service answered',
      'pm.variables.get': 'Reads a variable',
      'pm.variables.set': 'Sets a variable',
    },
  },
};

/**
 * An unknown type is treated as "javascript", so callers always get a kind.
 */
export const snippetKind = (type: string): SnippetKind => kinds[type] ?? kinds.javascript!;

const completers = new Map<string, Ace.Completer[]>();

/** The same list for the same type, so that the editor sees no change. */
export function getCompletersForSnippetType(type: string): Ace.Completer[] {
  // An empty list is truthy, so a type without words, such as "sql", is also found here the second
  // time.
  const known = completers.get(type);
  if (known) return known;
  const words = Object.entries(snippetKind(type).words).map(([value, meta]) => ({
    value,
    meta,
    score: 1000,
  }));
  // The first argument of `done` is the error; null means that there is none.
  const made = words.length
    ? [{ getCompletions: (_, __, ___, ____, done) => done(null, words) } as Ace.Completer]
    : [];
  completers.set(type, made);
  return made;
}
