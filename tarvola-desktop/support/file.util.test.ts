/*
 * Runs `FileUtil` against real files in a test folder: path setup, partial reads, copies, zstd
 * compression, streamed downloads and marker drawing. Many tests compare the whole folder listing,
 * which shows whether a failed or cancelled operation has left a partial file behind. They reuse
 * the names `a` and `b`, so each test has to start with an empty folder.
 */
import { randomBytes } from 'node:crypto';
import { join } from 'node:path';
import { zstdCompressSync } from 'node:zlib';
import { describe, expect, test } from 'vitest';
import { productionConfig } from './config/production-config';
import { FileUtil } from './file.util';
import { useTestHome } from './testing/use-test-home';

const home = useTestHome();
const at = (name: string) => join(home.folder, name);
/**
 * The `logs` entry is left out so that the exact listings below name only what a test has made.
 */
const files = () => FileUtil.getFileNamesInDir(home.folder).filter((name) => name !== 'logs');
/**
 * Random bytes hardly shrink, so the compressed form stays near 300,000 bytes and a cut at 200,000
 * really removes part of it.
 */
const content = randomBytes(300_000);

test('paths resolve into the data folder, which an unpackaged build keeps apart', () => {
  // The empty environment keeps host variables of the machine out of the result.
  const packaged = FileUtil.setPathConfig(productionConfig({}), home.folder, true);
  expect(packaged.db).toMatchObject({ sqlitePath: at('database.sql'), motionBinPath: at('motionFiles') });
  expect(packaged.win.tarvola.path).not.toContain('browser');

  const config = productionConfig({});
  // An absolute path is kept as it is, while the relative `motion` goes to the program folder and
  // not to the data folder.
  Object.assign(config.db, { sqlitePath: at('own.sql'), motionBinPath: 'motion' });
  FileUtil.setPathConfig(config, home.folder, false);
  expect(config.db).toMatchObject({ sqlitePath: at('own.sql'), motionBinPath: FileUtil.absolutePath('motion') });
  expect(config.app.markerIcons).toBe(at('tarvola-desktop-prod/markerIcons'));
});

test('files are shortened from their end and read in windows', () => {
  const folder = at('new/folder');
  FileUtil.write(folder, 'a', '0123456789');
  // The 3 is the number of bytes taken off, not the new size: `0123456` remains, and a read from
  // offset 4 stops at the end of the file although 100 bytes are asked for.
  FileUtil.truncate(folder, 'a', 3);
  expect(FileUtil.read(folder, 'a', 4, 100).toString()).toBe('456');

  FileUtil.create(join(folder, 'kept'), 'b');
  // Deleting removes the file `a` but leaves the subfolder `kept`. The size of the missing file
  // then reads as 0.
  FileUtil.deleteDir(folder);
  expect(FileUtil.getFileNamesInDir(folder)).toEqual(['kept']);
  expect(FileUtil.size(folder, 'a')).toBe(0);
});

test('a copy replaces its target, and a copy onto itself loses nothing', async () => {
  FileUtil._write(at('a'), content);
  // The old target is longer than the source, so a copy that failed to shorten it would leave
  // 100,000 stray bytes.
  FileUtil._write(at('b'), Buffer.alloc(400_000));
  await FileUtil.copyLarge(at('a'), at('b'));
  // Opening the target for writing would empty the source here before it is read.
  await FileUtil.copyLarge(at('b'), at('b'));
  expect(FileUtil._readBuffer(at('b')).equals(content)).toBe(true);
});

describe('compression', () => {
  test('goes there and back without leftovers', async () => {
    FileUtil._write(at('a'), content);
    const { compressedPath, compressedSize } = await FileUtil.zstdCompress(home.folder, 'a');
    await FileUtil._zstdDecompress(compressedPath, at('b'));
    expect(compressedSize).toBe(FileUtil._size(at('a.zst')));
    expect(FileUtil._readBuffer(at('b')).equals(content)).toBe(true);
    expect(files()).toEqual(['a', 'a.zst', 'b']);
  });

  test('reads every frame of a file', async () => {
    // Two complete frames stand one after the other; a reader that stops at the end of the first
    // would yield only `first `.
    FileUtil._write(at('a.zst'), Buffer.concat([zstdCompressSync('first '), zstdCompressSync('second')]));
    await FileUtil._zstdDecompress(at('a.zst'), at('a'));
    expect(FileUtil._readString(at('a'))).toBe('first second');
  });

  test.each([
    { name: 'foreign', bytes: content },
    { name: 'cut off', bytes: zstdCompressSync(content).subarray(0, 200_000) },
  ])('a $name file fails and leaves nothing', async ({ bytes }) => {
    FileUtil._write(at('a.zst'), bytes);
    await expect(FileUtil._zstdDecompress(at('a.zst'), at('a'))).rejects.toThrow();
    // The compressed input stays, and the partly written target must be gone.
    expect(files()).toEqual(['a.zst']);
  });
});

describe('a download', () => {
  const answer = (body: AsyncIterable<Uint8Array>, length?: number) => ({
    headers: new Headers(length ? { 'content-length': String(length) } : {}),
    body,
  });
  // `between` runs when the reader asks for the second half, so a test can cancel, stall or break
  // a download that has already delivered data.
  async function* halves(bytes: Buffer, between?: () => Promise<unknown>) {
    yield bytes.subarray(0, bytes.length >> 1);
    await between?.();
    yield bytes.subarray(bytes.length >> 1);
  }

  test.each([
    { isCompressed: true, hasLength: true, expected: [0, 50, 99, 100] },
    { isCompressed: false, hasLength: false, expected: [0, 100] },
  ])('reports $expected', async ({ isCompressed, hasLength, expected }) => {
    const bytes = isCompressed ? zstdCompressSync(content) : content;
    const progress: number[] = [];
    const response = answer(halves(bytes), hasLength ? bytes.length : undefined);
    await FileUtil.downloadStreamToFile(response, at('a'), isCompressed, (percent) => progress.push(percent));
    expect(progress).toEqual(expected);
    expect(FileUtil._readBuffer(at('a')).equals(content)).toBe(true);
  });

  test.each(['before it starts', 'while it stalls'])('cancelled %s leaves no file', async (moment) => {
    const controller = new AbortController();
    if (moment === 'before it starts') controller.abort();
    // This promise never settles, so the download can end only by heeding the signal, not by
    // waiting for the next bytes.
    const body = halves(content, () => new Promise(() => controller.abort()));
    const download = FileUtil.downloadStreamToFile(answer(body), at('a'), false, undefined, controller.signal);
    await expect(download).rejects.toBe('cancel');
    expect(files()).toEqual([]);
  });

  test('that breaks fails with the reason and leaves no file', async () => {
    const body = halves(content, () => Promise.reject(new Error('terminated')));
    // The rejection is the bare message text and not the `Error` object, which `toBe` would tell
    // apart.
    await expect(FileUtil.downloadStreamToFile(answer(body), at('a'), false)).rejects.toBe('terminated');
    expect(files()).toEqual([]);
  });
});

test('a marker takes only a whole number and hexadecimal digits', () => {
  expect(FileUtil.svg(3, 'ff00AA')).toMatch(/"far" data-icon="circle".*fa-w-16".*"0 0 512 512"><path fill="#ff00AA"/);
  // Each refused call breaks one half of the rule: 1.5 is not whole, and `/../x` holds characters
  // that are not hexadecimal digits.
  expect(() => FileUtil.svg(1.5, 'fff')).toThrow('invalid input');
  expect(() => FileUtil.svg(0, '/../x')).toThrow('invalid input');
});
