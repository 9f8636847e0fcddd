/*
 * Fills a store with many collars and positions at once. seedCollars creates the collars and calls
 * seedPositions for each when positions are wanted; seedPositions can also be called again to
 * extend a collar's track further into the past.
 */
import type { CloudStore } from '../cloud/store/cloud-store';
import { wholeDevice } from '../cloud/store/event-query';
import { DEMO_EMAIL } from './accounts';
import { buildDevice } from './devices';
import { FOREST } from './project/herd';
import { iso, MINUTE } from './time';
import { displaced, track } from './track';

export interface BulkPositions {
  collarId: number;
  count: number;
  /** Default: 15. */
  intervalMinutes?: number;
}

export interface BulkCollars {
  count: number;
  /** Default: none. */
  positionsEach?: number;
  /** Deploys each collar on an animal of its own. */
  withAnimals?: boolean;
  /** Default: the demo account. */
  owner?: string;
}

const FIRST_BULK_ID = 100_001;

/** Adds positions that end now or, when the collar has some already, before its oldest one. */
export function seedPositions(
  { events }: CloudStore,
  { collarId, count, intervalMinutes = 15 }: BulkPositions,
): number {
  const interval = intervalMinutes * MINUTE;
  const [oldest] = events.list('Position', [wholeDevice(collarId)], { orderDirection: 'asc', count: 1 });
  const end = oldest?.acquisitionTime ? Date.parse(oldest.acquisitionTime) : Date.now() - 10 * MINUTE;
  // Rounds down to a whole interval and goes one further back, so the new positions end strictly
  // before the oldest: with 15 minutes, 10:07 gives 9:45, and so does 10:00.
  const to = end - (end % interval) - interval;
  // The last two digits of the id choose a place on a ten by ten grid: collar 100023 is moved by
  // 9000 and 6000.
  const home = displaced(FOREST, (collarId % 10) * 3000, (Math.floor(collarId / 10) % 10) * 3000);
  const from = to - (count - 1) * interval;
  return events.add(
    'Position',
    track({ collarId, home, range: 2000, from, to, interval, originCode: 'IRIDIUM', lastVoltage: 3.4 }),
  );
}

/** Answers the ids of the new collars. */
export function seedCollars(store: CloudStore, collars: BulkCollars): number[] {
  const { count, positionsEach = 0, withAnimals = false, owner = DEMO_EMAIL } = collars;
  // Continues after the highest collar id, but never starts below the first bulk id.
  const firstId = store.items('collar').reduce((next, { record }) => Math.max(next, record.id + 1), FIRST_BULK_ID);
  return Array.from({ length: count }, (_, index) => {
    const collarId = firstId + index;
    const collar = buildDevice({ id: collarId, type: 'Orbeth Birch Iridium' }, Date.now());
    store.addItem('collar', collar, [{ email: owner, role: 'OWNER' }]);
    if (positionsEach) seedPositions(store, { collarId, count: positionsEach });
    if (withAnimals) {
      const animalId = store.nextId();
      store.addItem('animal', { id: animalId, name: `Animal ${collarId}` }, [{ email: owner, role: 'OWNER' }]);
      // Starts long ago and has no end, so that positions seeded further back later are still
      // covered.
      store.state.deployments.push({ id: store.nextId(), animalId, collarId, startDate: iso(Date.UTC(2000, 0, 1)) });
    }
    return collarId;
  });
}
