import type { FileFilter } from '../interfaces/dialogs';

export type DialogKind = 'save' | 'files' | 'folder';

export interface DialogRequest {
  kind: DialogKind;
  title: string;
  filter?: FileFilter;
  /** Where the dialog starts. */
  folder: string;
  /** The suggested file name; may be empty. */
  name: string;
}

export interface FolderListing {
  folder: string;
  parent?: string;
  entries: { name: string; isFolder: boolean }[];
}

/** What confirming some names in our own dialog leads to. */
export type DialogStep =
  | { type: 'done'; paths: string[] }
  | { type: 'enter'; folder: string }
  | { type: 'confirm-replace'; name: string }
  | { type: 'problem'; text: string };
