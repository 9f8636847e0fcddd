/*
 * Adds the airtime columns and the link to the latest data to what devices share. Subclasses build
 * their rows from `longRangeColumnsOf` and put the result of `airtimeToDto` into their records.
 * The owners' mail addresses and names are lists in the record and comma-separated text in the
 * row.
 */
import type { ComType, DataPlan, NetworkStatus } from '#common/records/enumerations/airtime';
import type { AirtimeDto, LongRangeDeviceDto } from '#common/records/items/device';
import { Column } from '../../schema/decorators';
import { pick, splitList } from '../row-fields';
import { AbstractDeviceEntity } from './abstract-device.entity';

const AIRTIME_FIELDS = [
  'comId',
  'comType',
  'blacklisted',
  'dataPlan',
  'networkStatus',
  'airtimeNetworkStatusChangeRequested',
] as const;

/** A collar or a trap: a device with a satellite or cellular link and a summary of its latest data. */
export abstract class AbstractLongRangeDeviceEntity extends AbstractDeviceEntity {
  @Column('text') comId?: string;
  @Column('text') comType?: ComType;
  @Column('boolean') blacklisted?: boolean;
  @Column('text') airtimeOwnerEmails?: string;
  @Column('text') airtimeOwnerNames?: string;
  @Column('text') dataPlan?: DataPlan;
  @Column('text') networkStatus?: NetworkStatus;
  @Column('text') airtimeNetworkStatusChangeRequested?: NetworkStatus;
  /**
   * Holds the device's own number, under which the row with its latest data is found.
   */
  @Column('integer') lastDataId!: number;

  static override syncColumns(): string[] {
    // The base class has no sync columns to add. `lastDataId` is left out because it follows from
    // the device number and cannot change.
    return [...AIRTIME_FIELDS, 'airtimeOwnerEmails', 'airtimeOwnerNames'];
  }

  static override joinColumns(): string[] {
    // The `lastData` relation is declared by the concrete class, so a subclass must have one under
    // this name.
    return ['lastData', ...super.joinColumns()];
  }

  protected static longRangeColumnsOf(dto: LongRangeDeviceDto) {
    // `keysOf` passes `this` on to build the item id, so this method must be called on the
    // concrete class, as in `CollarEntity.longRangeColumnsOf(dto)`.
    return {
      ...this.keysOf(dto.id),
      ...pick(dto, AIRTIME_FIELDS),
      airtimeOwnerEmails: dto.airtimeOwnerEmails?.join(),
      airtimeOwnerNames: dto.airtimeOwnerNames?.join(),
      lastDataId: dto.id,
    };
  }

  protected airtimeToDto(): AirtimeDto {
    return {
      ...pick(this, AIRTIME_FIELDS),
      airtimeOwnerEmails: splitList(this.airtimeOwnerEmails),
      airtimeOwnerNames: splitList(this.airtimeOwnerNames),
    };
  }
}
