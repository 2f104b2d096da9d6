import type { ExecutableSnippet, Snippet, SnippetReference } from '../../api/models/index.ts';
import { b64DecodeUnicode, b64EncodeUnicode } from '../../model/page/index.ts';
import { endingOnlyItself } from './early-ends.ts';
import { beginGenerated, endGenerated, withoutGenerated } from './generated-lines.ts';
import { createEvent } from './items.ts';
import type {
  ApiTest,
  Listen,
  OwnSnippetEntry,
  PostmanCollection,
  PostmanEvent,
  SnippetEntry,
} from './types.ts';

/** Snippets that the test itself holds and that nobody has named are the lines of its script. */
const isScriptText = ({ reusable, name, description }: ExecutableSnippet): boolean =>
  !reusable && !name && !description;

export function executableSnippetsToPostmanEvent(
  snippets: ExecutableSnippet[],
  listen: Listen,
): PostmanEvent {
  const last = snippets.at(-1);
  const script = last && isScriptText(last) ? last : undefined;
  const entries = (script ? snippets.slice(0, -1) : snippets).map(
    ({ reusable, invariant_id, ...snippet }): SnippetEntry =>
      reusable ? { ...snippet, reusable, invariantId: invariant_id ?? '' } : { ...snippet, reusable: false },
  );
  return {
    ...createEvent(listen, script?.body ? b64DecodeUnicode(script.body).split('\n') : []),
    ...(entries.length && { vornSnippets: entries }),
  };
}

/** The event's snippets, and after them the lines of its own script. */
export function postmanEventToExecutableSnippets(event: PostmanEvent | undefined): ExecutableSnippet[] {
  const snippets = (event?.vornSnippets ?? []).map(({ id: _, ...entry }): ExecutableSnippet => {
    if (!entry.reusable) return { ...entry, snippet_type: 'postman', reusable: false };
    const { invariantId, ...snippet } = entry;
    return { ...snippet, snippet_type: 'postman', invariant_id: invariantId };
  });
  const script = scriptLines(event).join('\n');
  if (!script.trim()) return snippets;
  return [...snippets, { snippet_type: 'postman', reusable: false, body: b64EncodeUnicode(script) }];
}

/** The format allows one text in place of the lines. */
export function scriptLines(event: PostmanEvent | undefined): string[] {
  const exec: unknown = event?.script?.exec;
  return typeof exec === 'string' ? exec.split(/\r?\n/) : Array.isArray(exec) ? exec : [];
}

export type FindSnippet = (invariantId: string) => Pick<Snippet, 'body'> | undefined;

/** Puts the lines of the events' snippets in front of their own, for programs that know no snippets. */
export function expandSnippets(events: PostmanEvent[] | undefined, findSnippet: FindSnippet): void {
  for (const event of events ?? []) {
    const lines = convertVornSnippetsToExecArray(event, findSnippet);
    if (lines.length) event.script = { ...event.script, exec: [...lines, ...scriptLines(event)] };
  }
}

/** The event's own lines, of a script whose snippets were expanded. */
export const withoutSnippets = (event: PostmanEvent): string[] =>
  withoutGenerated(scriptLines(event), 'snippet', 1);

export const runsAlone = (entry: SnippetEntry | undefined): entry is OwnSnippetEntry & { runsAlone: true } =>
  entry !== undefined && !entry.reusable && entry.runsAlone === true;

export const scriptAlone = (name: string, lines: string[]): OwnSnippetEntry => ({
  reusable: false,
  runsAlone: true,
  snippet_type: 'postman',
  name,
  body: b64EncodeUnicode(lines.join('\n')),
});

/** As other programs have it: the scripts that run alone in events of their own, before that of the request. */
export function eventForEachScript(event: PostmanEvent): PostmanEvent[] {
  const { vornSnippets = [], listen } = event;
  const alone = vornSnippets.filter(runsAlone);
  if (!alone.length) return [event];
  return [
    ...alone.map(({ name, body }) => {
      const own = createEvent(listen, b64DecodeUnicode(body ?? '').split('\n'));
      return name ? { ...own, script: { ...own.script, name } } : own;
    }),
    { ...event, vornSnippets: vornSnippets.filter(entry => !runsAlone(entry)) },
  ];
}

/** The other way round, for the editor, which shows one event of each kind. */
export function joinEvents(events: PostmanEvent[]): PostmanEvent[] {
  const isActive = ({ disabled }: PostmanEvent) => !disabled;
  return events.flatMap((event, at) => {
    const isSame = (other: PostmanEvent) => isActive(other) && other.listen === event.listen;
    if (!isActive(event)) return [event];
    if (events.slice(at + 1).some(isSame)) return [];
    const earlier = events.slice(0, at).filter(isSame);
    if (!earlier.length) return [event];
    const scripts = earlier.flatMap(({ script, vornSnippets = [], ...other }) => {
      const lines = scriptLines({ ...other, script });
      const isEmpty = !lines.join('').trim();
      return [...vornSnippets, ...(isEmpty ? [] : [scriptAlone(String(script?.name ?? ''), lines)])];
    });
    const all = [...earlier, event];
    const checks = all.flatMap(({ vornAssertions = [] }) => vornAssertions);
    const variables = all.flatMap(({ vornVariables = [] }) => vornVariables);
    return [
      {
        ...event,
        ...(checks.length && { vornAssertions: checks }),
        ...(variables.length && { vornVariables: variables }),
        vornSnippets: [...scripts, ...(event.vornSnippets ?? [])],
      },
    ];
  });
}

const block = /^\{\n(.*)\n\}$/s;

/** Once the scripts of folders were written as blocks into the one of the request, whose names and checks they spoilt. */
export function freeFolderScript(entry: SnippetEntry): SnippetEntry {
  if (entry.reusable || entry.runsAlone || !entry.name) return entry;
  const [, script] = block.exec(b64DecodeUnicode(entry.body ?? '')) ?? [];
  return script === undefined ? entry : { ...entry, ...scriptAlone(entry.name, script.split('\n')) };
}

/** The script lines of the event's snippets, each snippet between two marker lines. Throws for one that is not found. */
export function convertVornSnippetsToExecArray(event: PostmanEvent, findSnippet: FindSnippet): string[] {
  return (event.vornSnippets ?? []).flatMap(entry => {
    if (runsAlone(entry)) return [];
    const body = entry.reusable ? findSnippet(entry.invariantId)?.body : entry.body;
    if (!body) {
      if (!entry.reusable) return [''];
      throw new Error(`Unable to find reusable snippet with invariant ID ${entry.invariantId}`);
    }
    const id = entry.invariantId ?? entry.id;
    return [
      beginGenerated('snippet', id),
      ...endingOnlyItself(b64DecodeUnicode(body)).split('\n'),
      endGenerated('snippet', id),
      '',
    ];
  });
}

/** The reusable snippets that the collection's events name, repeats included. */
export function collectionSnippetReferences({
  item = [],
  event = [],
}: PostmanCollection): SnippetReference[] {
  const events = [...item.flatMap(step => step.event ?? []), ...event];
  return events.flatMap(({ vornSnippets = [] }) =>
    vornSnippets.flatMap(entry => (entry.reusable ? [reference(entry.invariantId)] : [])),
  );
}

export function testSnippetReferences({ api_configuration }: ApiTest): SnippetReference[] {
  const { pre_request_snippets, post_request_snippets } = api_configuration ?? {};
  return [...(pre_request_snippets ?? []), ...(post_request_snippets ?? [])].flatMap(
    ({ reusable, invariant_id }) => (reusable && invariant_id ? [reference(invariant_id)] : []),
  );
}

const reference = (id: string): SnippetReference => ({ id, snippetType: 'postman' });
