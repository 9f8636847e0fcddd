/*
 * Runs the general select, insert, update, delete and relation statements against small sample
 * tables, created anew before each test. The helpers build rows with known ids, so that most
 * expectations can be plain lists of ids. The tests pin down what the callers rely on: the meaning
 * of absent and empty values, which columns an insert may overwrite, and how much is undone when a
 * statement or a transaction fails.
 */
import { setImmediate } from 'node:timers/promises';
import { beforeEach, expect, test } from 'vitest';
import { Lib } from '#desktop/support/lib';
import { LibService } from '../lib.service';
import { Bird, createSampleTables, Flock, make, Sighting, Species } from '../testing/sample-tables';
import { describeOnBoth } from '../testing/use-database';
import { DeleteQuery } from './delete.query';
import { InsertQuery } from './insert.query';
import { RelationQuery } from './relation.query';
import { SelectQuery } from './select.query';
import { UpdateQuery } from './update.query';

/**
 * Ids start at 0, so a falsy id is tested as a real value throughout.
 */
const birds = (count: number) => Array.from({ length: count }, (_, id) => make(Bird, { id, name: `bird ${id}` }));
const species = (...ids: string[]) => ids.map((id) => make(Species, { id }));
/**
 * Sorting without a comparer goes by text, which is enough for the one-digit ids compared here.
 */
const idsOf = async (rows: Promise<{ id: string | number }[]>) => (await rows).map(({ id }) => id).sort();

describeOnBoth('statements', (home) => {
  beforeEach(createSampleTables);

  test('values come back with their types, and empty columns stay absent', async () => {
    // The name holds both kinds of quotes to test the escaping. The time needs more than 32 bits
    // but stays below 2 to the power of 53, so a number holds it exactly.
    const fields = { id: 1, name: `o'; "x"`, ringedAt: 1_700_000_000_123_456, isAdult: false };
    await InsertQuery.do(make(Bird, fields));
    // The bytes 0 and 255 would not survive if the photo were treated as text.
    const sightings = [0, 255].map((byte) => make(Sighting, { birdId: 1, photo: Buffer.from([byte, 7]) }));
    await InsertQuery.do(sightings);

    // The insert writes the generated ids back into the instances that were passed in.
    expect(sightings.map(({ id }) => id)).toEqual([1, 2]);
    expect(await SelectQuery.oneByKey(Bird, ['name', fields.name], ['isAdult', false])).toEqual(fields);
    expect(await SelectQuery.all(Sighting)).toEqual(sightings);
    expect(await SelectQuery.count.groupedByKey(Bird, 'isAdult')).toEqual(new Map([[false, 1]]));
  });

  test('an insert keeps stored rows; an upsert overwrites its columns only, and the last row of a key wins', async () => {
    await InsertQuery.do(make(Bird, { id: 1, name: 'first', ringedAt: 1 }));
    await InsertQuery.do(make(Bird, { id: 1, name: 'ignored' }));
    expect(await SelectQuery.one(Bird)).toMatchObject({ name: 'first' });

    // Both rows carry `ringedAt` 2, yet 1 stays stored: syncing does not overwrite this column of
    // an existing bird. `orUpdate` with the column named does overwrite it, and as the row lacks a
    // value there, the column is emptied.
    await InsertQuery.orSync(['second', 'third'].map((name) => make(Bird, { id: 1, name, ringedAt: 2 })));
    expect(await SelectQuery.one(Bird)).toMatchObject({ name: 'third', ringedAt: 1 });
    await InsertQuery.orUpdate(make(Bird, { id: 1 }), 'ringedAt');
    expect(await SelectQuery.lazyById(Bird, 1)).toEqual([{ id: 1, name: 'third' }]);
  });

  test('a failing slice keeps the slices before it and none of its own rows', async () => {
    const rows = birds(7000);
    rows[5500].speciesId = 'missing';
    await expect(InsertQuery.do(rows)).rejects.toThrow(/foreign key/i);
    // Rows go in by slices of 999. Row 5500 lies in the sixth slice, which covers 4995 to 5993, so
    // five slices or 4995 rows remain. The good rows of the sixth slice are undone, and the
    // seventh is not stored.
    expect(await SelectQuery.count.all(Bird)).toBe(5 * 999);
  });

  test('absent values restrict nothing, empty lists match nothing, and lists may be of any length', async () => {
    await InsertQuery.do(birds(3));
    // The list runs from 1 to 70,000, more values than SQLite binds in one statement by default.
    // It leaves out 0, so `byId` must find birds 1 and 2 and `allButIds` just bird 0.
    const many = Array.from({ length: 70_000 }, (_, index) => index + 1);

    expect(await idsOf(SelectQuery.byKey(Bird, ['name', undefined]))).toEqual([0, 1, 2]);
    expect(await idsOf(SelectQuery.byId(Bird, []))).toEqual([]);
    expect(await idsOf(SelectQuery.allButIds(Bird, []))).toEqual([0, 1, 2]);
    expect(await idsOf(SelectQuery.byId(Bird, many))).toEqual([1, 2]);
    expect(await idsOf(SelectQuery.allButIds(Bird, many))).toEqual([0]);
    expect(await idsOf(SelectQuery.eitherKey(Bird, ['id', 0], ['name', 'bird 2']))).toEqual([0, 2]);
    // Were an empty list taken as no restriction, this would clear the table and the last
    // expectation would fail.
    await DeleteQuery.byId(Bird, []);
    await DeleteQuery.allButIds(Bird, [0, 2]);
    expect(await idsOf(SelectQuery.all(Bird))).toEqual([0, 2]);
  });

  test('own statements touch the rows of the signed-in user, and none without one', async () => {
    // The third bird belongs to the empty address, so a statement that compared with a missing
    // user's '' would wrongly find it.
    await InsertQuery.do(['ann', 'bob', ''].map((userEmail, id) => make(Bird, { id, userEmail, name: 'old' })));
    await DeleteQuery.own(Bird);
    expect(await SelectQuery.owns(Bird)).toEqual([]);

    Lib.userEmail = 'ann';
    // Null empties the name, while the undefined address is passed over and 'ann' remains the
    // owner.
    await UpdateQuery.own(Bird, { name: null, isAdult: true, userEmail: undefined });
    expect(await SelectQuery.lazyByKey(Bird, ['isAdult', true])).toEqual([{ id: 0, userEmail: 'ann', isAdult: true }]);
    // The old names of bob's bird and of the one with the empty address also prove that the delete
    // before the sign-in removed neither.
    expect(await SelectQuery.count.byKey(Bird, ['name', 'old'])).toBe(2);
  });

  test('a catalogue refresh hides dropped rows from selects but not from relations', async () => {
    await InsertQuery.orSyncWithSoftDelete(species('owl', 'wren'));
    await InsertQuery.do(make(Bird, { id: 1, speciesId: 'owl' }));
    // A refresh without the owl marks it as deleted but keeps its row, because bird 1 still refers
    // to it. The empty refresh after it changes nothing; otherwise the wren would be hidden too.
    await InsertQuery.orSyncWithSoftDelete(species('wren'));
    await InsertQuery.orSyncWithSoftDelete([]);

    expect(await idsOf(SelectQuery.all(Species))).toEqual(['wren']);
    expect((await SelectQuery.one(Bird))?.species).toEqual({ id: 'owl', isDeleted: true });
    expect(home.log()).toContain('Soft deleted 1 Species');
    // Listing the owl again brings it back, so both species count once more.
    await InsertQuery.orSyncWithSoftDelete(species('owl', 'wren'));
    expect(await SelectQuery.count.all(Species)).toBe(2);
  });

  test('members are replaced in batches, found through the relation and kept when a replacement fails', async () => {
    await InsertQuery.do(species('owl'));
    // A thousand rows are one more than a slice holds, so both the insert and the adding of
    // members need a second slice.
    await InsertQuery.do(birds(1000).map((bird) => make(Bird, { ...bird, speciesId: 'owl' })));
    await InsertQuery.do([1, 2].map((id) => make(Flock, { id })));
    await RelationQuery.add(Flock, 1, birds(1000));
    await RelationQuery.updateGroup(make(Flock, { id: 1, members: birds(900) }));
    await RelationQuery.remove(Flock, 1, 0);
    // Replacing removes the old members before adding the new ones. As bird 5000 does not exist,
    // the whole replacement has to be undone, and the 900 members less bird 0 remain.
    await expect(RelationQuery.update(Flock, 1, [5000])).rejects.toThrow(/foreign key/i);

    // The condition on one member picks the flock but must not thin out its members: all 899 are
    // loaded, not just bird 5.
    const [flock, ...others] = await SelectQuery.byRawKey(Flock, ['members.id', 5]);
    expect(others).toEqual([]);
    expect(flock.members).toHaveLength(899);
    expect(flock.members?.[0]).toMatchObject({ id: 1, species: { id: 'owl' } });
    expect(await RelationQuery.load(Flock, 2)).toEqual([]);
  });

  test('a rollback takes only its own statements with it', async () => {
    // Signals that the transaction has stored its first row, so the bystander starts while it is
    // still open.
    const begun = Promise.withResolvers<void>();
    const failing = LibService.transaction(async () => {
      await InsertQuery.do(make(Bird, { id: 1 }));
      begun.resolve();
      await setImmediate();
      // The inner transaction joins the outer one, so bird 2 disappears as well when the outer one
      // fails later.
      await LibService.transaction(() => InsertQuery.do(make(Bird, { id: 2 })));
      throw new Error('undo');
    });
    await begun.promise;
    // Started outside the callback, this insert does not belong to the open transaction and must
    // outlast its rollback.
    const bystander = InsertQuery.do(make(Bird, { id: 3 }));

    await expect(failing).rejects.toThrow('undo');
    await bystander;
    expect(await idsOf(SelectQuery.all(Bird))).toEqual([3]);
  });
});
