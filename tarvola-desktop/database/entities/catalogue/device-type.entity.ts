/*
 * Stores device types and rebuilds their records. `fromDto` flattens lists and objects into text
 * columns, and `toDto` reverses this and adds the parameter configurations, which it reads by type
 * id. A type can arrive before its class: it then holds the placeholder class until a later
 * download fills it in.
 */
import type { ActivityChannelOrientations, DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { ComType } from '#common/records/enumerations/airtime';
import type { DeviceClassWithOwnIdPool } from '#common/records/enumerations/catalogue';
import { SelectRowsQuery } from '../../queries/select-rows.query';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { fromJson, toJson } from '../json-column';
import { ParameterConfigEntity } from '../parameters/parameter-config.entity';
import { pick, present, rowOf, splitList } from '../row-fields';
import { AbstractBaseIdEntity, UNKNOWN_ID } from './abstract-base-id.entity';
import { DeviceClassEntity } from './device-class.entity';

/**
 * These names are the same in the record and in the row. The list drives both conversions and the
 * sync columns, so a name added here needs a column and is then also overwritten by later
 * downloads.
 */
const FIELDS = ['deviceClassId', 'customerName', 'comType'] as const;

@Table('device_type_entity')
export class DeviceTypeEntity extends AbstractBaseIdEntity {
  @Column('text') connectionTypes?: string;
  @Column('text') idPool?: DeviceClassWithOwnIdPool;
  @Column('text') customerName?: string;
  @Column('text') comType?: ComType;
  /**
   * An id that is not among the stored device classes is replaced by the default, so the column
   * never points to a class that is missing.
   */
  @Column('text', { default: UNKNOWN_ID, listedIn: () => DeviceClassEntity }) deviceClassId!: string;
  @Column('text') activityChannelOrientations?: string;
  @Column('text') articleNumbers?: string;
  @BelongsTo(() => DeviceClassEntity, 'deviceClassId') deviceClass!: DeviceClassEntity;

  /** The class, the channel orientations and the article numbers stay as they were first downloaded. */
  static syncColumns() {
    // `deviceClassId` is in this list through `FIELDS`. Only `guardedColumns` keeps a known class
    // from being overwritten.
    return [...DeviceTypeEntity.baseIdSyncColumns(), 'connectionTypes', 'idPool', ...FIELDS];
  }

  /** The cloud can list a class later than its types. */
  static guardedColumns() {
    // The condition looks at the stored row. A row with the placeholder takes the class 'late'
    // once that is listed, and a later download with another class then leaves 'late' in place.
    return [{ columns: ['deviceClassId'], condition: `device_type_entity."deviceClassId" = '${UNKNOWN_ID}'` }];
  }

  static joinColumns() {
    return ['deviceClass'];
  }

  static fromDto(dto: DeviceTypeDto): DeviceTypeEntity {
    // `join()` puts commas between the options, so ['A', 'B'] is stored as 'A,B' and no option may
    // contain a comma itself. The other two values are kept as JSON.
    return rowOf(DeviceTypeEntity, {
      ...DeviceTypeEntity.baseIdColumnsOf(dto),
      ...pick(dto, FIELDS),
      connectionTypes: dto.configurationOptions?.join(),
      idPool: dto.deviceClassWithOwnIdPool,
      activityChannelOrientations: toJson(dto.activityChannelOrientations),
      articleNumbers: toJson(dto.articleNumbers),
    });
  }

  static fromDtos(dtos: readonly DeviceTypeDto[]): DeviceTypeEntity[] {
    return dtos.map(DeviceTypeEntity.fromDto);
  }

  static fromId(id: string): DeviceTypeEntity {
    return rowOf(DeviceTypeEntity, { id });
  }

  /** Nothing for the placeholder. */
  async toDto(): Promise<DeviceTypeDto | undefined> {
    // Comes before the query, so that the placeholder costs no lookup.
    if (this.id === UNKNOWN_ID) {
      return undefined;
    }
    // The available parameters come from the configuration rows with this type id and not from a
    // column declared here.
    const configs = await SelectRowsQuery.lazyByKey(ParameterConfigEntity, ['deviceTypeId', this.id]);
    return present({
      ...this.baseIdToDto(),
      availableParameters: configs.map((config) => config.toDto()),
      deviceClassWithOwnIdPool: this.idPool,
      configurationOptions: splitList(this.connectionTypes),
      ...pick(this, FIELDS),
      activityChannelOrientations: fromJson<ActivityChannelOrientations>(this.activityChannelOrientations),
      articleNumbers: fromJson<string[]>(this.articleNumbers),
    });
  }
}
