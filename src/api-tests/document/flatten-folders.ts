import { b64DecodeUnicode } from '../../model/page/index.ts';
import { createEvent, eventsIn, findFirstMatchingEvent } from './items.ts';
import { requestsIn } from './saved-form.ts';
import { runsAlone, scriptAlone, scriptLines } from './snippets.ts';
import type { PostmanAuth, PostmanCollection, PostmanEvent, PostmanItem } from './types.ts';

type Folder = Pick<PostmanItem, 'name' | 'protocolProfileBehavior' | 'description'> & {
  item?: PostmanItem[];
  auth?: PostmanAuth | null;
  event?: PostmanEvent[];
};

/**
 * The requests of all folders in one list, in the order in which they run. Each takes with it what its folders gave
 * it: their log-in, their settings, and their scripts, which run before its own.
 */
export function flattenFolders(collection: PostmanCollection): PostmanCollection {
  if (!collection.item?.some(isFolder)) return collection;
  return { ...collection, item: collection.item.flatMap(item => requestsOf(structuredClone(item), [])) };
}

const isFolder = (item: PostmanItem): boolean => Array.isArray(item.item);

function requestsOf(item: PostmanItem, folders: Folder[]): PostmanItem[] {
  if (!isFolder(item)) return [{ ...withGiftsOf(folders, item), ...comesFrom(folders) }];
  const within = [...folders, item as Folder];
  return (item.item as PostmanItem[]).flatMap(inner => requestsOf(inner, within));
}

function comesFrom(folders: Folder[]): Pick<PostmanItem, 'vornFolders'> {
  if (!folders.length) return {};
  const vornFolders = folders.map(({ name = '', description }) => ({
    name,
    ...(description ? { description } : {}),
  }));
  return { vornFolders };
}

/** Requests go back into the folders that they came from, those that stand together into the same one. */
export function restoreFolders(items: PostmanItem[]): PostmanItem[] {
  const restored: PostmanItem[] = [];
  for (const { vornFolders = [], ...item } of items) {
    let list = restored;
    for (const folder of vornFolders) {
      const last = list.at(-1);
      const isOpen = last && isFolder(last) && last.name === folder.name;
      const into = isOpen ? last : { ...folder, item: [] };
      if (!isOpen) list.push(into);
      list = into.item as PostmanItem[];
    }
    list.push(item);
  }
  for (const item of restored) {
    if (!isFolder(item)) continue;
    giveBackLogIns(item as Folder);
    giveBackScripts(item as Folder);
  }
  return restored;
}

/**
 * The log-in that most requests of a folder share is the folder's again. Not where one of them has none of its own: it
 * would log in otherwise than before.
 */
function giveBackLogIns(folder: Folder): void {
  const requests = requestsIn(folder.item ?? []);
  const byLogIn = Map.groupBy(requests, ({ request }) =>
    request?.auth ? JSON.stringify(request.auth) : undefined,
  );
  const [most = []] = [...byLogIn.values()].sort((one, other) => other.length - one.length);
  if (!byLogIn.has(undefined) && most.length > 1) {
    folder.auth = most[0]!.request!.auth!;
    for (const { request } of most) delete request!.auth;
  }
  for (const inner of folder.item ?? []) if (isFolder(inner)) giveBackLogIns(inner as Folder);
}

/** What all requests of a folder still have from it is the folder's again; anything else stays with its request. */
function giveBackScripts(folder: Folder): void {
  const requests = requestsIn(folder.item ?? []);
  for (const listen of ['prerequest', 'test'] as const) {
    const events = requests.map(({ event }) => findFirstMatchingEvent(event, listen).eventValue);
    const next = () => {
      const [first, ...others] = events.map(event => event?.vornSnippets?.[0]);
      if (!runsAlone(first) || first.name !== (folder.name ?? '')) return undefined;
      return others.every(other => runsAlone(other) && other.body === first.body) ? first : undefined;
    };
    for (let entry = next(); entry; entry = next()) {
      folder.event ??= [];
      folder.event.push(createEvent(listen, b64DecodeUnicode(entry.body ?? '').split('\n')));
      for (const event of events) event!.vornSnippets = event!.vornSnippets!.slice(1);
    }
  }
  for (const inner of folder.item ?? []) if (isFolder(inner)) giveBackScripts(inner as Folder);
}

function withGiftsOf(folders: Folder[], item: PostmanItem): PostmanItem {
  const request = typeof item.request === 'string' ? { url: item.request as never } : { ...item.request };
  const auth = request.auth ?? folders.findLast(folder => folder.auth)?.auth;
  const settings = Object.assign({}, ...folders.map(folder => folder.protocolProfileBehavior));
  const event = eventsIn(item.event).map(own => ({ ...own }));
  for (const listen of ['prerequest', 'test'] as const) {
    const given = folders.flatMap(folder => snippetsOf(folder, listen));
    if (!given.length) continue;
    const { eventValue } = findFirstMatchingEvent(event, listen);
    if (eventValue) eventValue.vornSnippets = [...given, ...(eventValue.vornSnippets ?? [])];
    else event.push({ listen, vornSnippets: given });
  }
  return {
    ...item,
    request: { ...request, ...(auth && { auth }) },
    ...(event.length && { event }),
    ...(Object.keys(settings).length && {
      protocolProfileBehavior: { ...settings, ...item.protocolProfileBehavior },
    }),
  };
}

function snippetsOf(folder: Folder, listen: PostmanEvent['listen']) {
  return eventsIn(folder.event).flatMap(event => {
    const lines = scriptLines(event);
    if (event.listen !== listen || event.disabled || !lines.join('').trim()) return [];
    return [scriptAlone(folder.name ?? '', lines)];
  });
}
