import type { FirmwareVersionDto } from '#common/records/catalogue/firmware';
import { FirmwareVersionEntity } from '#desktop/database/entities/firmware/firmware-version.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UtilHardware } from './util.hardware';

/** What the catalogue knows about a device. */
export class QueryHardware {
  /** The highest version of the firmware class that is released for customers. */
  static async findNewestFirmwareVersion(firmwareClassId: string | undefined): Promise<FirmwareVersionDto | undefined> {
    const released = await SelectQuery.byKey(
      FirmwareVersionEntity,
      ['firmwareClassId', firmwareClassId ?? []],
      ['releaseForCustomer', true],
    );
    return released.sort(UtilHardware.versionSortNumber).at(0)?.toDto();
  }
}
