/*
 * Checks that repeated runs cope with a collar that passes to another owner while local records
 * still refer to it.
 */
import { expect, test } from 'vitest';
import { DeploymentEntity } from '#desktop/database/entities/items/deployment.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { useDatabase } from '#desktop/database/testing/use-database';
import { COLLEAGUE_EMAIL } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { useSynchronisation } from '../testing/use-synchronisation';

const cloud = await useStandIns('small');
const { run } = useSynchronisation(useDatabase(), cloud);

test('a run succeeds after the user has lost a collar that is still in a group and on an animal', async () => {
  await run();
  // The only share is now the colleague's, so the signed-in user has none.
  cloud.control.putItem({ kind: 'collar', record: { id: 41003 }, shares: [{ email: COLLEAGUE_EMAIL, role: 'OWNER' }] });
  await run();
  // Starts from what the run after the loss left behind, which could fail even where that one did
  // not.
  await run();
  expect(await SelectQuery.share.allIds('collar')).not.toContain(41003);
  expect(await SelectQuery.id.all(DeploymentEntity)).toContain(503);
});
