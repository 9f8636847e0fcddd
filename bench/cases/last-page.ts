/*
 * Compares reading the last page of a large table with reading the first, through the same query,
 * which shows what depth alone costs. The user must be signed in and granted the collars before
 * the reads.
 */
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { grant, signIn } from '#desktop/database/testing/seed';
import { type BenchCase, bestOf } from '../harness';
import { storePositions } from '../support/store-positions';
import { withDatabase } from '../with-database';

const POSITIONS = 1_000_000;
const COLLARS = 200;
const PAGE_SIZE = 50;

/** The last page of a million positions. The floor is the first one. */
const lastPage: BenchCase = () =>
  withDatabase(async (native) => {
    const deviceIds = Array.from({ length: COLLARS }, (_, index) => index + 1);
    await signIn();
    await grant('collar', deviceIds);
    storePositions(native, deviceIds, POSITIONS);
    const read = (page: number) =>
      bestOf(5, async () => {
        const rows = await SelectQuery.event.dtos(PositionEntity, { deviceIds, count: PAGE_SIZE, page });
        // A short or empty page would be quick to read, so it fails the case.
        if (rows.length !== PAGE_SIZE) throw new Error(`The page holds ${rows.length} rows`);
      });
    const floor = await read(0);
    // A million rows make 20,000 pages counted from zero, so the last is 19,999. POSITIONS must
    // stay a multiple of PAGE_SIZE, or this is no whole number.
    return { ours: await read(POSITIONS / PAGE_SIZE - 1), floor };
  });

export default lastPage;
