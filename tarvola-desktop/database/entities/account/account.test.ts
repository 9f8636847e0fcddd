/*
 * Checks how the account entities behave when their rows are synchronised, changed and read back
 * through the queries. Each test signs in by setting `Lib.userEmail`, which decides whose rows the
 * own queries touch. The tests contrast three kinds of update: the account takes one field, the
 * preferences are replaced whole, and the selection keeps what is not mentioned.
 */
import { beforeEach, expect, test } from 'vitest';
import type { StoredFilterDto } from '#common/records/account/stored-filter';
import { Lib } from '#desktop/support/lib';
import { InsertQuery } from '../../queries/insert.query';
import { SelectQuery } from '../../queries/select.query';
import { UpdateQuery } from '../../queries/update.query';
import { describeOnBoth } from '../../testing/use-database';
import { StoredFilterEntity } from './stored-filter.entity';
import { UserPreferencesEntity } from './user-preferences.entity';
import { UserSelectionEntity } from './user-selection.entity';
import { UserEntity } from './user.entity';

describeOnBoth('account rows', () => {
  const account = { id: 1, email: 'Ann@Example.org', name: 'Ann', addressList: [] };

  // The account is given with capitals in its address but stored in lower case, so `Lib.userEmail`
  // has to be the lower-case form for the own queries to find the row.
  beforeEach(async () => {
    Lib.userEmail = 'ann@example.org';
    await InsertQuery.orSync(UserEntity.fromDto(account, 'hash'));
  });

  test('a user changes only the newsletter, and the password hash stays in the database', async () => {
    // The other name is passed along to prove that it is ignored: the expected record still says
    // `Ann`. The strict comparison would also fail if the record carried a `passwordHash`.
    await UpdateQuery.ownFromDto(UserEntity, { ...account, name: 'Other', newsletter: true });
    expect(await SelectQuery.dto.own(UserEntity)).toStrictEqual({
      ...account,
      email: 'ann@example.org',
      newsletter: true,
    });
    // Reads the entity instead of the record, because the record has no field for the hash.
    expect(await SelectQuery.own(UserEntity)).toMatchObject({ passwordHash: 'hash', doUpload: false });
  });

  test('preferences are replaced whole', async () => {
    const downloaded = {
      id: 4,
      showTracks: true,
      acquisitionTimeAfter: '2024-03-01T12:00:00.000Z',
      mapLightConditionIconToggle: true,
    };
    await InsertQuery.orSync(UserPreferencesEntity.fromDto(downloaded));
    expect(await SelectQuery.dto.own(UserPreferencesEntity)).toStrictEqual(downloaded);

    // With a single preference given, `showTracks` and the time must disappear. The id 4 stays,
    // since it is not among the updated columns. The toggle must come back as false, not be
    // dropped as empty.
    await UpdateQuery.ownFromDto(UserPreferencesEntity, { mapLightConditionIconToggle: false });
    expect(await SelectQuery.dto.own(UserPreferencesEntity)).toStrictEqual({
      id: 4,
      mapLightConditionIconToggle: false,
    });

    // Synchronising again over the existing row must refill the columns that the update emptied.
    await InsertQuery.orSync(UserPreferencesEntity.fromDto(downloaded));
    expect(await SelectQuery.dto.own(UserPreferencesEntity)).toStrictEqual(downloaded);
  });

  test('a change of the selection leaves its other fields alone', async () => {
    await InsertQuery.orSync(UserSelectionEntity.fromDto({ selectedTreeviewNodes: [3, 17], selectedCollarGroupId: 2 }));
    await UpdateQuery.ownFromDto(UserSelectionEntity, { selectedTreeviewTab: 'animal' });
    // The animal group was never set and still appears as null, because this record keeps its
    // empty fields.
    expect(await SelectQuery.dto.own(UserSelectionEntity)).toStrictEqual({
      selectedTreeviewNodes: [3, 17],
      selectedCollarGroupId: 2,
      selectedAnimalGroupId: null,
      selectedTreeviewTab: 'animal',
    });
  });

  test('two users each keep their filter of the same number', async () => {
    const filter: StoredFilterDto = {
      id: 1,
      name: 'Ann’s',
      filter: { Groups: ['North'] },
      defaultFilter: false,
      showOnDashboard: true,
      filterPage: 'COLLARS',
    };
    await InsertQuery.orSync(StoredFilterEntity.fromDto(filter));
    Lib.userEmail = 'bo@example.org';
    await InsertQuery.do(UserEntity.fromEmail(Lib.userEmail));
    // Same id 1, but another address: the key is made of both, so this adds a second row and must
    // not overwrite Ann's.
    await InsertQuery.orSync(StoredFilterEntity.fromDto({ ...filter, name: 'Bo’s' }));
    Lib.userEmail = 'ann@example.org';
    expect(await SelectQuery.dto.owns(StoredFilterEntity)).toStrictEqual([filter]);
  });
});
