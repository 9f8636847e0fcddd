import { UtilHardware } from '#desktop/device-facts/util.hardware';
import { DeviceEntity } from '../entities/catalogue/device.entity';
import { DeviceHelp } from '../help/device.help';
import { SelectRowsQuery } from './select-rows.query';

export const collarQueries = {
  /** The collar's row among the devices of all kinds, which names its types and versions. */
  collarRow: (id: number) => SelectRowsQuery.oneById(DeviceEntity, DeviceHelp.toDeviceId('collar', id)),

  async isFernwayCollar(collarId: number): Promise<boolean> {
    return UtilHardware.isFernway((await collarQueries.collarRow(collarId))?.deviceType);
  },
};
