/*
 * Lists folders for the file dialog and decides what the names confirmed there lead to. `decide`
 * resolves the names against the shown folder, looks at what exists on disk and returns a step:
 * finish, enter a folder, ask about replacing, or report a problem. It writes nothing itself.
 */
import { readdir, stat } from 'node:fs/promises';
import { basename, dirname, extname, join, resolve } from 'node:path';
import type { DialogRequest, DialogStep, FolderListing } from './dialog-request';

/**
 * Numbers compare by value, so "file2" comes before "file10".
 */
const byName = new Intl.Collator(undefined, { numeric: true }).compare;

async function kindOf(path: string): Promise<'folder' | 'file' | undefined> {
  // `stat` follows links. A path that is missing or cannot be examined gives undefined, and
  // whatever is not a folder counts as a file.
  const found = await stat(path).catch(() => undefined);
  return found && (found.isDirectory() ? 'folder' : 'file');
}

function offersFile({ kind, filter }: DialogRequest, name: string): boolean {
  if (kind === 'folder') return false;
  // Without a filter each file is offered, but a filter with an empty list of extensions offers
  // none.
  return filter?.extensions.some((extension) => name.toLowerCase().endsWith(`.${extension.toLowerCase()}`)) ?? true;
}

export async function listFolder(request: DialogRequest, path: string): Promise<FolderListing> {
  const folder = resolve(path);
  const visible = (await readdir(folder, { withFileTypes: true })).filter(({ name }) => !name.startsWith('.'));
  // A link's own entry does not tell whether it leads to a folder, so its target is looked up. A
  // broken link is treated as a file.
  const entries = await Promise.all(
    visible.map(async (entry) => ({
      name: entry.name,
      isFolder: entry.isSymbolicLink() ? (await kindOf(join(folder, entry.name))) === 'folder' : entry.isDirectory(),
    })),
  );
  // The root is its own `dirname` and therefore gets no parent.
  return {
    folder,
    parent: dirname(folder) === folder ? undefined : dirname(folder),
    entries: entries
      .filter(({ name, isFolder }) => isFolder || offersFile(request, name))
      .sort((first, second) => Number(second.isFolder) - Number(first.isFolder) || byName(first.name, second.name)),
  };
}

async function decideSave({ filter }: DialogRequest, typed: string, mayReplace: boolean): Promise<DialogStep> {
  // With a "csv" filter "new" becomes "new.csv", while "new.txt" stays. This precedes the check
  // for an existing file, so that typing "old" asks before replacing "old.csv".
  const path = !extname(typed) && filter?.extensions[0] ? `${typed}.${filter.extensions[0]}` : typed;
  if ((await kindOf(dirname(path))) !== 'folder')
    return { type: 'problem', text: `There is no folder "${dirname(path)}".` };
  if (!mayReplace && (await kindOf(path))) return { type: 'confirm-replace', name: basename(path) };
  return { type: 'done', paths: [path] };
}

/** The names are relative to the folder that the dialog shows, or absolute. */
export async function decide(
  request: DialogRequest,
  folder: string,
  names: string[],
  mayReplace: boolean,
): Promise<DialogStep> {
  const paths = names.map((name) => resolve(folder, name));
  // With no names the shown folder itself is examined, which lets a folder dialog confirm where it
  // stands.
  const [first = folder] = paths;
  const isFolder = (await kindOf(first)) === 'folder';

  if (request.kind === 'folder') {
    return isFolder ? { type: 'done', paths: [first] } : { type: 'problem', text: `There is no folder "${first}".` };
  }
  if (paths.length === 0) return { type: 'problem', text: 'Enter a file name.' };
  // One folder is entered, also when saving. A folder among several names ends in the loop below
  // as a problem.
  if (isFolder && paths.length === 1) return { type: 'enter', folder: first };
  if (request.kind === 'save') return decideSave(request, first, mayReplace);
  for (const path of paths) {
    if ((await kindOf(path)) !== 'file') return { type: 'problem', text: `There is no file "${path}".` };
  }
  return { type: 'done', paths };
}
