import { flattenFolders } from '../document/flatten-folders.ts';
import type { PostmanCollection } from '../document/types.ts';

/** Why a file gives no collection. The page has words for each reason. */
export class CollectionProblem extends Error {
  constructor(readonly reason: keyof typeof problems) {
    super(problems[reason]);
  }
}

const problems = {
  none: 'The file is not a Postman collection',
  old: 'The collection has the format 1',
  empty: 'The collection has no request',
};

/** The collection in the text of a file. Throws a `CollectionProblem` when there is none. */
export function readCollection(text: string): PostmanCollection {
  let content: { collection?: PostmanCollection; item?: unknown; requests?: unknown } | null;
  try {
    content = JSON.parse(text.replace(/^\uFEFF/, ''));
  } catch {
    throw new CollectionProblem('none');
  }
  const collection = content?.collection ?? content;
  if (!Array.isArray(collection?.item)) throw new CollectionProblem(collection?.requests ? 'old' : 'none');
  const flat = flattenFolders(collection as PostmanCollection);
  if (!flat.item?.length) throw new CollectionProblem('empty');
  return flat;
}
