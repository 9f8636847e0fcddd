/*
 * Seeds the test database with what a dead reckoning session hangs on, each row before those that
 * refer to it: the sample catalogue, a device type, the collar of that type and finally one
 * position per fix.
 */
import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import { DeviceTypeEntity } from '#desktop/database/entities/catalogue/device-type.entity';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { sampleCatalogue, storeSampleCatalogue } from '#desktop/database/entities/testing/sample-catalogue';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { device } from '#desktop/database/testing/sample-project';
import { cloudPosition } from '#desktop/database/testing/seed';

/** Stores an own collar that has both motion sensors, with these fixes. */
export async function addCollar(collarId: number, fixes: DrPositionDto[]): Promise<void> {
  await storeSampleCatalogue();
  // A copy of the sample collar type in which only id and name differ; the collar below is tied to
  // it by `alder`.
  await InsertQuery.do(
    DeviceTypeEntity.fromDtos([{ ...sampleCatalogue.collarType, id: 'alder', name: 'Orbeth Alder' }]),
  );
  await InsertQuery.itemDto('collar', device(collarId, 'OWNER', { deviceTypeId: 'alder' }));
  await InsertQuery.orSync(PositionEntity.fromDtos(fixes.map((fix, index) => cloudPosition(collarId, index, fix))));
}
