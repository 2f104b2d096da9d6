/*
 * Reads and creates folders for a chooser. Failures do not throw here but come back as a `problem`
 * in the listing, worded for people where the error code is known.
 */
import { mkdirSync, readdirSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import { join, resolve } from 'node:path';
import type { FolderListing } from './injected/folder-dialog.ts';

/**
 * Numbers in names count as numbers: "part 2" comes before "part 10".
 */
const byName = new Intl.Collator(undefined, { numeric: true });

/** The folders within `name`, which may be relative to `from`; where it can't be read, those within `from`. */
export function listFolders(from = homedir(), name = '.'): FolderListing {
  const path = resolve(from, name);
  try {
    const folders = readdirSync(path, { withFileTypes: true })
      .filter(entry => !entry.name.startsWith('.') && isFolder(join(path, entry.name)))
      .map(entry => entry.name);
    return { path, folders: folders.sort(byName.compare) };
  } catch (error) {
    if (path === from) return { path, folders: [], problem: reason(error) };
    // The listing is that of `from`, but the problem named is that of the folder which was asked
    // for.
    return { ...listFolders(from), problem: reason(error) };
  }
}

export function createFolder(path: string): FolderListing {
  try {
    // A folder that exists already is no error with `recursive`; it is simply listed.
    mkdirSync(path, { recursive: true });
    return listFolders(path);
  } catch (error) {
    return { path, folders: [], problem: reason(error) };
  }
}

function isFolder(path: string): boolean {
  // Follows symbolic links, so a link to a folder counts as one and a dangling link does not.
  return statSync(path, { throwIfNoEntry: false })?.isDirectory() ?? false;
}

const reasons: Record<string, string> = {
  EACCES: 'You may not open this folder.',
  EEXIST: 'There is a file of this name.',
  ENOENT: 'There is no such folder.',
  ENOTDIR: 'This is a file.',
};

const reason = (error: unknown) => reasons[(error as NodeJS.ErrnoException).code ?? ''] ?? String(error);
