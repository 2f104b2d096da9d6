import { processPostmanItems } from './saved-form.ts';
import { withFolderScripts } from './snippets.ts';
import type { PostmanCollection, PostmanEvent } from './types.ts';

const isEmpty = ({ script, vornAssertions, vornVariables, vornSnippets }: PostmanEvent): boolean =>
  ![script?.exec, vornAssertions, vornVariables, vornSnippets].some(list => list?.length);

/**
 * As other programs read it: without what the editor adds to every request, and each script in an event of its own.
 * Changes the collection.
 */
export function makePlain(collection: PostmanCollection): PostmanCollection {
  processPostmanItems(collection.item ?? [], item => {
    if (item.request?.body?.mode === 'none') delete item.request.body;
    item.event = item.event?.flatMap(withFolderScripts).filter(event => !isEmpty(event));
    if (!item.event?.length) delete item.event;
  });
  return collection;
}
