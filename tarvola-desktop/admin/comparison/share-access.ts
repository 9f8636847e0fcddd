import { readdir } from 'node:fs/promises';
import { Platform } from '#desktop/platform/platform';
import { adminSettings } from '../admin-settings';

export interface ShareCredentials {
  username?: string;
  password?: string;
}

export interface ShareAccess {
  sharePath: string;
  rootFiles: string[];
}

const connectTimeoutMs = 30_000;

export const listFolder = (folder: string): Promise<string[] | undefined> => readdir(folder).catch(() => undefined);

/** The tool's failure is dropped unseen: its text would repeat the command line, with the password in it. */
function connect(shareRoot: string, username: string, password: string): Promise<boolean> {
  const args = ['use', shareRoot, password, `/user:${username}`, '/persistent:no'];
  return Platform.commands.run('net', args, { timeoutMs: connectTimeoutMs }).then(
    ({ exitCode }) => exitCode === 0,
    () => false,
  );
}

/** The first folder that can be listed: as the system's user, or else after signing in to its share. */
export async function resolveShareAccess(
  folders: readonly string[],
  credentials?: ShareCredentials,
): Promise<ShareAccess> {
  for (const sharePath of folders) {
    const rootFiles = await listFolder(sharePath);
    if (rootFiles) return { sharePath, rootFiles };
  }
  const { username, password } = credentials ?? {};
  if (username && password) {
    const logonName = username.includes('\\') ? username : `${adminSettings.logonDomain}\\${username}`;
    for (const sharePath of folders) {
      const path = sharePath.replaceAll('/', '\\');
      const root = /^\\\\[^\\]+\\[^\\]+/.exec(path)?.[0] ?? path;
      const isConnected = (await connect(root, logonName, password)) || (await connect(root, username, password));
      const rootFiles = isConnected && (await listFolder(sharePath));
      if (rootFiles) return { sharePath, rootFiles };
    }
  }
  throw new Error('UNAUTHORIZED');
}
