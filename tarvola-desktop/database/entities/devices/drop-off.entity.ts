/*
 * Maps drop-off rows to and from transfer records. On the way in only the keys and the collar id
 * are kept. On the way out the inherited device conversion builds the base record, and the type,
 * the collar and the release values are then laid over it, the last of these read from the
 * parameters of that finished record. The collar is sought from the collar's side first, and the
 * row's own column serves only when that gives nothing.
 */
import type { DropOffDto } from '#common/records/items/device';
import { findDropOffParameter, type ReleaseReader } from '../../help/parameter-values';
import { SelectRowsQuery } from '../../queries/select-rows.query';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { DeviceEntity, type LoadParameters } from '../catalogue/device.entity';
import type { ItemRelatedData } from '../items/item-kind';
import { ItemEntity } from '../items/item.entity';
import type { ParameterDataEntity } from '../parameters/parameter-data.entity';
import { present, rowOf } from '../row-fields';
import { AbstractDeviceEntity } from './abstract-device.entity';
import { CollarEntity } from './collar.entity';

export interface DropOffRelatedData extends ItemRelatedData {
  parameterDatas?: ParameterDataEntity[];
  beaconFrequencyValue?: string;
  readRelease?: ReleaseReader;
}

@Table('drop_off_entity')
export class DropOffEntity extends AbstractDeviceEntity {
  static override readonly target = 'dropOff';

  /** Counts only while no collar names this drop-off as its own. */
  @Column('integer') collarId?: number;
  @BelongsTo(() => ItemEntity, 'itemId') item!: ItemEntity;
  @BelongsTo(() => DeviceEntity, 'deviceId') device!: DeviceEntity;

  static override syncColumns(): string[] {
    return ['collarId'];
  }

  static override fromDto({ id, collarId }: DropOffDto): DropOffEntity {
    return rowOf(DropOffEntity, { ...DropOffEntity.keysOf(id), collarId });
  }

  /** A list passes the collar that names this drop-off, or "noId" when none does, to spare the search for it. */
  async toDto(
    loadParameters?: LoadParameters,
    collarId?: number | 'noId',
    data: DropOffRelatedData = {},
  ): Promise<DropOffDto> {
    // A number is taken as it stands, "noId" skips the search, and undefined costs up to two
    // queries.
    const carrierId = collarId === 'noId' ? undefined : (collarId ?? (await this.findCarrierId()));
    const { share, shareDtos, parameterDatas, beaconFrequencyValue, readRelease = findDropOffParameter } = data;
    const device = await this.deviceToDto(loadParameters, share, shareDtos, parameterDatas, beaconFrequencyValue);
    // A missing customer name also ends up as 'INTERNAL' here, so the type is used below only if
    // the device has a type id.
    const type = device.deviceTypeCustomerName?.startsWith('External') ? 'EXTERNAL' : 'INTERNAL';
    return present({
      ...device,
      type: device.deviceTypeId ? type : undefined,
      collarId: carrierId ?? this.collarId,
      ...(await readRelease(device.parameterDataList)),
    });
  }

  private async findCarrierId(): Promise<number | undefined> {
    // The internal column is asked first, so a collar that names this drop-off there wins over one
    // that names it as external.
    for (const column of ['internalDropOffId', 'externalDropOffId'] as const) {
      const collars = await SelectRowsQuery.lazyByKey(CollarEntity, [column, this.id]);
      if (collars.length > 0) {
        return collars[0].id;
      }
    }
    return undefined;
  }
}
