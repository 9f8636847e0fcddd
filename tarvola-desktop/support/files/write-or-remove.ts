import { createWriteStream } from 'node:fs';
import { rm } from 'node:fs/promises';

/** Hands `write` a stream on the file, and deletes the file when it fails. */
export async function writeOrRemove(
  path: string,
  write: (file: NodeJS.WritableStream) => Promise<void>,
): Promise<void> {
  const file = createWriteStream(path);
  const closed = new Promise<void>((resolve) => file.once('close', resolve));
  try {
    await write(file);
  } catch (failure) {
    // The stream may still be opening, and would then create the file again after its removal.
    file.on('error', () => undefined).destroy();
    await closed;
    await rm(path, { force: true }).catch(() => undefined);
    throw failure;
  }
}
