import { b64EncodeUnicode } from '../../model/page/index.ts';
import { eventsIn, findFirstMatchingEvent } from '../document/items.ts';
import { scriptLines } from '../document/snippets.ts';
import type { PostmanAuth, PostmanCollection, PostmanEvent, PostmanItem } from '../document/types.ts';

type Folder = Pick<PostmanItem, 'name' | 'protocolProfileBehavior' | 'description'> & {
  item?: PostmanItem[];
  auth?: PostmanAuth | null;
  event?: PostmanEvent[];
};

/**
 * The requests of all folders in one list, in the order in which they run. Each takes with it what its folders gave
 * it: their log-in, their settings, and their scripts as snippets that run before its own.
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
  return restored;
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

/** In a block, since names that two scripts declare would clash otherwise. */
function snippetsOf(folder: Folder, listen: PostmanEvent['listen']) {
  return eventsIn(folder.event).flatMap(event => {
    const lines = scriptLines(event);
    if (event.listen !== listen || event.disabled || !lines.join('').trim()) return [];
    const body = b64EncodeUnicode(['{', ...lines, '}'].join('\n'));
    return [{ reusable: false as const, name: folder.name ?? '', snippet_type: 'postman' as const, body }];
  });
}
