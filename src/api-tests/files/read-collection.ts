import { flattenFolders } from '../document/flatten-folders.ts';
import type { PostmanCollection } from '../document/types.ts';

/** Why a file gives no collection. The page has words for each reason. */
export class CollectionProblem extends Error {
  readonly reason: 'none' | 'old';

  constructor(reason: 'none' | 'old') {
    super(reason === 'old' ? 'The collection has the format 1' : 'The file is not a Postman collection');
    this.reason = reason;
  }
}

/** The collection in the text of a file. Throws a `CollectionProblem` when there is none. */
export function readCollection(text: string): PostmanCollection {
  let content: { collection?: PostmanCollection; item?: unknown; requests?: unknown } | null;
  try {
    content = JSON.parse(text.replace(/^\uFEFF/, ''));
  } catch {
    throw new CollectionProblem('none');
  }
  const collection = content?.collection ?? content;
  if (Array.isArray(collection?.item)) return flattenFolders(collection as PostmanCollection);
  throw new CollectionProblem(collection?.requests ? 'old' : 'none');
}
