import type { PostmanCollection } from '../document/types.ts';
import { flattenFolders } from './flatten-folders.ts';

/** The collection in the text of a file. Throws, in words for the user, when there is none. */
export function readCollection(text: string): PostmanCollection {
  let content: { collection?: PostmanCollection; item?: unknown; requests?: unknown } | null;
  try {
    content = JSON.parse(text.replace(/^\uFEFF/, ''));
  } catch {
    throw new Error('The file is not a Postman collection.');
  }
  const collection = content?.collection ?? content;
  if (Array.isArray(collection?.item)) return flattenFolders(collection as PostmanCollection);
  throw new Error(
    collection?.requests
      ? 'The collection has the format 1. Export it again with the format 2.1.'
      : 'The file is not a Postman collection.',
  );
}
