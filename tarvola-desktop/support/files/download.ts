import { PassThrough, Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { ErrorEnum } from '#common/error.enum';
import { errorMessage } from '../failures/failure-text';
import { writeOrRemove } from './write-or-remove';
import { createZstdDecompressStream } from './zstd';

/** What a download needs of a `fetch` response. */
export interface DownloadResponse {
  headers: { get(name: string): string | null };
  body: AsyncIterable<Uint8Array> | null;
}

/** Writes an answer's body to a file. Progress reaches 100 only when it is complete; a failure leaves no file. */
export async function downloadStreamToFile(
  response: DownloadResponse,
  path: string,
  isCompressed: boolean,
  onProgress?: (percent: number) => void,
  signal?: AbortSignal,
): Promise<void> {
  const expected = Number.parseInt(response.headers.get('content-length') ?? '0', 10);

  async function* countedChunks() {
    let received = 0;
    for await (const chunk of response.body ?? []) {
      received += chunk.length;
      if (expected > 0) onProgress?.(Math.min(99, Math.round((received * 100) / expected)));
      yield chunk;
    }
  }

  onProgress?.(0);
  try {
    await writeOrRemove(path, async (file) => {
      const decoder = isCompressed ? createZstdDecompressStream() : new PassThrough();
      // Piped by hand: a pipeline would wait for a stalled body before it reports the cancellation.
      const body = Readable.from(countedChunks()).on('error', (failure) => decoder.destroy(failure));
      try {
        await pipeline(body.pipe(decoder), file, { signal });
        signal?.throwIfAborted();
      } finally {
        body.destroy();
      }
    });
  } catch (failure) {
    throw signal?.aborted ? ErrorEnum.CANCEL : errorMessage(failure);
  }
  onProgress?.(100);
}
