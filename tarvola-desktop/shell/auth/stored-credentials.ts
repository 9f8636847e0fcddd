import { existsSync } from 'node:fs';
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { LoginDto } from '#common/records/account/auth';
import { Lib } from '#desktop/support/lib';

const file = () => join(dirname(Lib.config.sqlitePath), 'credentials.enc');

export function deleteCredentials(): Promise<void> {
  return rm(file(), { force: true });
}

/**
 * Takes the place of what is stored, which may be another user's. Without secure storage nothing is written: the password
 * never lies on the disk in the clear.
 */
export async function storeCredentials({ username, password, stayLoggedIn }: LoginDto): Promise<void> {
  await deleteCredentials();
  const { secureStorage } = Lib.provider;
  if (!stayLoggedIn || !(await secureStorage.isAvailable())) return;
  const bytes = await secureStorage.encrypt(JSON.stringify({ username, password }));
  await mkdir(dirname(file()), { recursive: true });
  await writeFile(file(), bytes, { mode: 0o600 });
}

/** A file that cannot be read is deleted. */
export async function readCredentials(): Promise<LoginDto | undefined> {
  const { secureStorage } = Lib.provider;
  if (!existsSync(file()) || !(await secureStorage.isAvailable())) return undefined;
  try {
    const { username, password }: Partial<LoginDto> = JSON.parse(await secureStorage.decrypt(await readFile(file())));
    return username && password ? { username, password, stayLoggedIn: true } : undefined;
  } catch {
    await deleteCredentials();
    return undefined;
  }
}
