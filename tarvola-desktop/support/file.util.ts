import fs from 'node:fs';
import { dirname, extname, join } from 'node:path';
import { absoluteConfig, absolutePath, setPathConfig } from './config/resolve-paths';
import { copyLarge } from './files/copy-large';
import { downloadStreamToFile } from './files/download';
import { markerSvg } from './files/marker-svg';
import { compressFile, createZstdCompressStream, createZstdDecompressStream, decompressFile } from './files/zstd';

export type FileContent = string | Uint8Array;
type ReadOptions = Parameters<typeof fs.createReadStream>[1];
type WriteOptions = Parameters<typeof fs.createWriteStream>[1];

/** Turns an operation on a full path into one on a folder and a file name. */
const inFolder =
  <Args extends unknown[], Result>(operation: (path: string, ...args: Args) => Result) =>
  (folder: string, name: string, ...args: Args): Result =>
    operation(join(folder, name), ...args);

/** File operations. Those with a leading underscore take a full path, their twins a folder and a file name. */
export class FileUtil {
  static readonly absolutePath = absolutePath;
  static readonly absoluteConfig = absoluteConfig;
  static readonly setPathConfig = setPathConfig;

  static readonly createZstdCompressStream = createZstdCompressStream;
  static readonly createZstdDecompressStream = createZstdDecompressStream;
  static readonly _zstdCompress = compressFile;
  static readonly _zstdDecompress = decompressFile;
  static readonly downloadStreamToFile = downloadStreamToFile;
  static readonly copyLarge = copyLarge;
  static readonly svg = markerSvg;

  static readonly read = inFolder(FileUtil._read);
  static readonly readString = inFolder(FileUtil._readString);
  static readonly readBuffer = inFolder(FileUtil._readBuffer);
  static readonly createReadStream = inFolder(FileUtil._createReadStream);
  static readonly createWriteStream = inFolder(FileUtil._createWriteStream);
  /** Unlike `_write`, this creates a missing folder. */
  static readonly write = inFolder(FileUtil.initFile);
  static readonly append = inFolder(FileUtil._append);
  static readonly size = inFolder(FileUtil._size);
  static readonly delete = inFolder(FileUtil._delete);
  static readonly exists = inFolder(FileUtil._exists);
  static readonly zstdCompress = inFolder(compressFile);

  /** Whether a name from outside is that of a file, and cannot lead out of its folder. */
  static isPlainName(name: unknown): boolean {
    return typeof name === 'string' && !/[/\\]|^\.{0,2}$/.test(name);
  }

  static path(...parts: string[]): string {
    return join(...parts);
  }

  /** Whether the folder or file can be both read and written. */
  static access(path: string): boolean {
    try {
      fs.accessSync(path, fs.constants.R_OK | fs.constants.W_OK);
      return true;
    } catch {
      return false;
    }
  }

  /** Slashes and backslashes both separate, on every system. */
  static nameFromPath(path: string): string {
    return path.slice(Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1);
  }

  /** The extension with its point, or "". */
  static ending(path: string): string {
    return extname(path);
  }

  static getFileNamesInDir(folder: string): string[] {
    return fs.readdirSync(folder);
  }

  static initDir(folder: string): void {
    fs.mkdirSync(folder, { recursive: true });
  }

  /** Deletes the files and links directly inside the folder; the folder and its subfolders stay. */
  static deleteDir(folder: string): void {
    if (!fs.existsSync(folder)) return;
    for (const entry of fs.readdirSync(folder, { withFileTypes: true })) {
      if (!entry.isDirectory()) fs.unlinkSync(join(folder, entry.name));
    }
  }

  /** Up to `count` bytes from the offset on; fewer near the end of the file. */
  static _read(path: string, offset: number, count: number): Buffer {
    const file = fs.openSync(path, 'r');
    try {
      const buffer = Buffer.alloc(count);
      return buffer.subarray(0, fs.readSync(file, buffer, 0, count, offset));
    } finally {
      fs.closeSync(file);
    }
  }

  static _readString(path: string): string {
    return fs.readFileSync(path, 'utf8');
  }

  static _readBuffer(path: string): Buffer {
    return fs.readFileSync(path);
  }

  static _createReadStream(path: string, options?: ReadOptions): fs.ReadStream {
    return fs.createReadStream(path, options);
  }

  static _createWriteStream(path: string, options?: WriteOptions): fs.WriteStream {
    return fs.createWriteStream(path, options);
  }

  static _write(path: string, content: FileContent): void {
    fs.writeFileSync(path, content);
  }

  static _append(path: string, content: FileContent): void {
    fs.appendFileSync(path, content);
  }

  /** 0 for a missing file. */
  static _size(path: string): number {
    return fs.statSync(path, { throwIfNoEntry: false })?.size ?? 0;
  }

  static _delete(path: string): void {
    fs.rmSync(path, { force: true });
  }

  static _exists(path: string): boolean {
    return fs.existsSync(path);
  }

  /** Writes the file, creating its folder when that is missing. */
  static initFile(path: string, content: FileContent): void {
    FileUtil.initDir(dirname(path));
    FileUtil._write(path, content);
  }

  static create(folder: string, name: string): void {
    FileUtil.write(folder, name, '');
  }

  /** Takes `count` bytes off the end. */
  static truncate(folder: string, name: string, count: number): void {
    fs.truncateSync(join(folder, name), Math.max(0, FileUtil.size(folder, name) - count));
  }

  /** Replaces a file of the new name. */
  static rename(folder: string, oldName: string, newName: string): void {
    fs.renameSync(join(folder, oldName), join(folder, newName));
  }
}
