/*
 * Compresses and decompresses whole files with Zstandard and supplies the bare transform streams.
 * Both file operations stream the source through a transform into a temporary file beside the
 * target, which takes the target's name only after the pipeline has finished.
 */
import { createReadStream } from 'node:fs';
import { rename, stat } from 'node:fs/promises';
import type { Transform } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { constants, createZstdCompress, createZstdDecompress } from 'node:zlib';
import { writeOrRemove } from './write-or-remove';

export interface CompressedFile {
  compressedPath: string;
  compressedSize: number;
}

export function createZstdCompressStream(level = 9): Transform {
  return createZstdCompress({ params: { [constants.ZSTD_c_compressionLevel]: level } });
}

export function createZstdDecompressStream(): Transform {
  return createZstdDecompress();
}

/** Goes through a temporary file, so that the target is either complete or untouched. */
async function transformFile(source: string, transform: Transform, target: string): Promise<void> {
  const temporary = `${target}.tmp`;
  await writeOrRemove(temporary, async (file) => {
    await pipeline(createReadStream(source), transform, file);
    // Renaming inside the callback lets writeOrRemove delete the temporary file when the rename
    // itself fails, too.
    await rename(temporary, target);
  });
}

/** Writes "<path>.zst"; the source stays. */
export async function compressFile(path: string, level?: number): Promise<CompressedFile> {
  const compressedPath = `${path}.zst`;
  // An omitted level arrives here as undefined, which makes the default of 9 apply.
  await transformFile(path, createZstdCompressStream(level), compressedPath);
  return { compressedPath, compressedSize: (await stat(compressedPath)).size };
}

export function decompressFile(compressedPath: string, target: string): Promise<void> {
  return transformFile(compressedPath, createZstdDecompressStream(), target);
}
