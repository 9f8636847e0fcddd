/*
 * Binds the general file operations to the motion folder, so that callers pass bare file names.
 * Each wrapper looks the folder up when it is called and puts it before the caller's arguments;
 * `overwrite` takes its full path from the wrapped `path`.
 */
import { closeSync, openSync, writeSync } from 'node:fs';
import { LibService } from '#desktop/database/lib.service';
import { FileUtil } from '#desktop/support/file.util';

const folder = () => LibService.motionConnection().motionBinPath;

/**
 * Asking for the folder inside the returned function means that loading this module needs no
 * motion connection yet.
 */
const inMotionFolder =
  <Args extends unknown[], Result>(operation: (folder: string, ...args: Args) => Result) =>
  (...args: Args): Result =>
    operation(folder(), ...args);

/** The general file operations, with names that are relative to the motion folder. */
export class MotionFileUtil {
  static readonly path = inMotionFolder(FileUtil.path);
  static readonly getFileNamesInDir = inMotionFolder(FileUtil.getFileNamesInDir);
  static readonly size = inMotionFolder(FileUtil.size);
  static readonly exists = inMotionFolder(FileUtil.exists);
  static readonly create = inMotionFolder(FileUtil.create);
  static readonly read = inMotionFolder(FileUtil.read);
  static readonly append = inMotionFolder(FileUtil.append);
  static readonly truncate = inMotionFolder(FileUtil.truncate);
  static readonly rename = inMotionFolder(FileUtil.rename);
  static readonly delete = inMotionFolder(FileUtil.delete);
  static readonly access = inMotionFolder(FileUtil.access);
  static readonly initDir = inMotionFolder(FileUtil.initDir);
  static readonly deleteDir = inMotionFolder(FileUtil.deleteDir);

  static overwrite(name: string, offset: number, bytes: Uint8Array): void {
    // The `r+` mode keeps the bytes around the written range, where `w` would empty the file
    // first.
    const file = openSync(MotionFileUtil.path(name), 'r+');
    try {
      writeSync(file, bytes, 0, bytes.length, offset);
    } finally {
      closeSync(file);
    }
  }
}
