/*
 * Checks that a group is stored even when its member list names collars that are not there for the
 * user.
 */
import { expect, test } from 'vitest';
import { CollarGroupEntity } from '#desktop/database/entities/items/group.entity';
import { RelationQuery } from '#desktop/database/queries/relation.query';
import { useDatabase } from '#desktop/database/testing/use-database';
import { COLLEAGUE_EMAIL } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { useSynchronisation } from '../testing/use-synchronisation';

const cloud = await useStandIns('small');
const { run } = useSynchronisation(useDatabase(), cloud);

test('a group that names a collar which the user has lost is stored with its other members', async () => {
  await run();
  // Leaves the colleague as the only one with a share of this collar.
  cloud.control.putItem({ kind: 'collar', record: { id: 41002 }, shares: [{ email: COLLEAGUE_EMAIL, role: 'OWNER' }] });
  cloud.control.putItem({ kind: 'collarGroup', record: { id: 211, membersIds: [41001, 41002, 41090] } });
  await run();
  // The match also fixes the length: of the three collars named, only 41001 may be left.
  expect(await RelationQuery.load(CollarGroupEntity, 211)).toMatchObject([{ id: 41001 }]);
});
