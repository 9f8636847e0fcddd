import { randomUUID } from 'node:crypto';
import { rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { ErrorEnum } from '#common/error.enum';

/** Has `write` make the file under another name first, so that an earlier file stays as it is when that fails. */
export async function replaceFile(path: string, write: (temporary: string) => Promise<void>): Promise<void> {
  const temporary = join(dirname(path), `${randomUUID()}.tmp`);
  await removeOnFailure(temporary, async () => {
    await write(temporary);
    await rename(temporary, path);
  });
}

/** A file that breaks off anywhere must not pass for an export. One that the user has cancelled ends cleanly, and stays. */
export async function removeOnFailure(path: string, write: () => Promise<void>): Promise<void> {
  try {
    await write();
  } catch (failure) {
    if (failure !== ErrorEnum.CANCEL) await rm(path, { force: true }).catch(() => undefined);
    throw failure;
  }
}
