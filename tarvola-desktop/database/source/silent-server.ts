import type pg from 'pg';

const checkIntervalMs = 10_000;

/** A short gap in the network does no harm. */
const failuresAllowed = 1;

/**
 * A server that goes without a word, as when the network breaks, would leave its statements waiting for ever, and with
 * them all that waits for their outcome. They may be silent for long while it works, so another sign of life counts.
 */
export function endWhenSilent(pool: pg.Pool, isAnswering: () => Promise<boolean>): void {
  const busy = new Set<pg.PoolClient>();
  pool.on('acquire', (client) => busy.add(client));
  pool.on('release', (_error, client) => busy.delete(client));
  let failures = 0;

  const check = async () => {
    failures = busy.size === 0 || (await isAnswering()) ? 0 : failures + 1;
    if (failures > failuresAllowed) for (const client of busy) void client.end();
    if (!pool.ended) checkLater();
  };
  const checkLater = () => setTimeout(() => void check(), checkIntervalMs).unref();
  checkLater();
}
