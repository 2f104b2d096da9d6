import { processPostmanItems } from './saved-form.ts';
import type { PostmanCollection, PostmanEvent } from './types.ts';

const isEmpty = ({ script, vornAssertions, vornVariables, vornSnippets }: PostmanEvent): boolean =>
  ![script?.exec, vornAssertions, vornVariables, vornSnippets].some(list => list?.length);

/** What the editor adds to every request says nothing to other programs. Changes the collection. */
export function makePlain(collection: PostmanCollection): PostmanCollection {
  processPostmanItems(collection.item ?? [], item => {
    if (item.request?.body?.mode === 'none') delete item.request.body;
    item.event = item.event?.filter(event => !isEmpty(event));
    if (!item.event?.length) delete item.event;
  });
  return collection;
}
