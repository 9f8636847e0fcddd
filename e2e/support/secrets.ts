import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { TokenDto } from '#common/records/account/auth';
import { DEMO_EMAIL } from '#stand-ins/demo/accounts';
import type { StandInProcess } from '#stand-ins/stand-in-process';
import { CloudClient } from '#stand-ins/testing/cloud-client';

export interface Secrets {
  password: string;
  /** What every access and refresh token of the account begins with. */
  tokenStart: string;
}

/** Gives the demo account a password that no file holds by chance. */
export async function distinctiveSecrets(cloud: StandInProcess): Promise<Secrets> {
  const password = 'Wolverine-7Qz4-tundra';
  await cloud.steer('setPassword', { email: DEMO_EMAIL, password });
  const client = await CloudClient.signIn(cloud.url, DEMO_EMAIL, password);
  const tokens = await client.call<TokenDto>('POST /api/auth/login', { username: DEMO_EMAIL, password });
  // The header and the user's name; the time of issue comes after them.
  return { password, tokenStart: tokens.refresh_token.slice(0, 64) };
}

/** The files below the folder that hold one of the texts. The browser stores many of its texts as UTF-16. */
export async function filesHolding(folder: string, ...texts: string[]): Promise<string[]> {
  const forms = texts.flatMap((text) => [Buffer.from(text), Buffer.from(text, 'utf16le')]);
  const found: string[] = [];
  for (const entry of await readdir(folder, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile()) continue;
    const path = join(entry.parentPath, entry.name);
    const content = await readFile(path).catch((error: NodeJS.ErrnoException) => {
      // A browser that is ending still removes its temporary files.
      if (error.code !== 'ENOENT') throw error;
    });
    if (forms.some((form) => content?.includes(form))) found.push(path);
  }
  return found;
}
