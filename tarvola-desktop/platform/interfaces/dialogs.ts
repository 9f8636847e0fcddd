import type { AppWindow } from './windows';

export interface FileFilter {
  name: string;
  /** Without the point. */
  extensions: string[];
}

export interface DialogOptions {
  title: string;
  parent?: AppWindow;
  filter?: FileFilter;
  /** A suggested file name or a whole path. */
  defaultPath?: string;
}

/** A cancelled dialog answers nothing, or an empty list. */
export interface Dialogs {
  save(options: DialogOptions): Promise<string | undefined>;
  openFiles(options: DialogOptions): Promise<string[]>;
  openFolder(options: DialogOptions): Promise<string | undefined>;
}
