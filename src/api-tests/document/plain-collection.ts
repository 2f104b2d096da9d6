import { processPostmanItems } from './saved-form.ts';
import { eventForEachScript } from './snippets.ts';
import type { PostmanCollection, PostmanEvent } from './types.ts';

const isEmpty = ({ script, vornAssertions, vornVariables, vornSnippets }: PostmanEvent): boolean =>
  ![script?.exec, vornAssertions, vornVariables, vornSnippets].some(list => list?.length);

/**
 * As other programs read it: without what the editor adds to every request, and each script in an event of its own.
 * Changes the collection.
 */
export function makePlain(collection: PostmanCollection): PostmanCollection {
  makeEventsPlain(collection);
  processPostmanItems(collection.item ?? [], ({ request }) => {
    if (request?.body?.mode === 'none') delete request.body;
  });
  return collection;
}

/** On every level: what runs around all requests has scripts, too. */
function makeEventsPlain(owner: Pick<PostmanCollection, 'item' | 'event'>): void {
  owner.event = owner.event?.flatMap(eventForEachScript).filter(event => !isEmpty(event));
  if (!owner.event?.length) delete owner.event;
  for (const item of owner.item ?? []) makeEventsPlain(item);
}
