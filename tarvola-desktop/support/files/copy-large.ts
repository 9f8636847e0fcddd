import { open, stat } from 'node:fs/promises';

const chunkSize = 51_200_000;

/** Copies through one reused buffer, yielding between chunks. The target is created or replaced. */
export async function copyLarge(sourcePath: string, targetPath: string): Promise<void> {
  const sourceStats = await stat(sourcePath, { bigint: true });
  const targetStats = await stat(targetPath, { bigint: true }).catch(() => undefined);
  // Opening the target empties it, which would destroy a file that is copied onto itself.
  if (sourceStats.ino !== 0n && targetStats?.ino === sourceStats.ino && targetStats.dev === sourceStats.dev) return;

  const source = await open(sourcePath, 'r');
  try {
    const target = await open(targetPath, 'w');
    try {
      const buffer = Buffer.allocUnsafe(Math.min(chunkSize, Number(sourceStats.size) + 1));
      for (;;) {
        const { bytesRead } = await source.read(buffer, 0, buffer.length);
        if (bytesRead === 0) return;
        await target.appendFile(buffer.subarray(0, bytesRead));
      }
    } finally {
      await target.close();
    }
  } finally {
    await source.close();
  }
}
