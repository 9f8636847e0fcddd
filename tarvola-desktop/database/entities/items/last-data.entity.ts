/*
 * Keeps the latest readings of an animal, collar or trap in one row under the owner's number, and
 * turns them back into fields of the owner's record. Rows are made in the abstract base, which
 * sets the id and the event type and then leaves the remaining columns to the kind's own `take`.
 * On the way out, each `toDto` spreads in the reception fields from the base. It passes the time
 * along, because a collar keeps it in `eventTime` and the others in `acquisitionTime`.
 */
import type { LastReceptionDataEventType, MortalityStatus } from '#common/records/enumerations/event';
import type { PositionDto } from '#common/records/events/position';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { AnimalLastDataDto, CollarLastDataDto, TrapLastDataDto } from '#common/records/items/last-data';
import { ConvertUtil } from '#desktop/support/convert.util';
import { Column, Table } from '../../schema/decorators';
import { fromJson, toJson } from '../json-column';
import { pick, present, rowOf } from '../row-fields';

/** The cloud's summary of an item's latest data. Every animal, collar and trap has one, if only an empty one. */
export abstract class AbstractLastDataEntity {
  /** The number of the owner. */
  @Column('integer') id!: number;
  @Column('text') eventType?: LastReceptionDataEventType;

  static fromItemDto(dto: AnyItemDto): AbstractLastDataEntity {
    // `this` is the class on which the method was called, so a call on `CollarLastDataEntity`
    // makes a collar row. Called without its class, the method would have nothing to build.
    const row = rowOf<AbstractLastDataEntity>(this, { id: dto.id, eventType: dto.lastReceptionDataEventType });
    row.take(dto);
    return row;
  }

  static fromItemDtos(dtos: readonly AnyItemDto[]): AbstractLastDataEntity[] {
    // The arrow function keeps `this`; passing `this.fromItemDto` itself would lose the class.
    return dtos.map((dto) => this.fromItemDto(dto));
  }

  static fromId(id: number): AbstractLastDataEntity {
    // A record with only an id yields the empty summary of an item that has sent nothing yet.
    return this.fromItemDto({ id });
  }

  static fromIds(ids: readonly number[]): AbstractLastDataEntity[] {
    return ids.map((id) => this.fromId(id));
  }

  /** Fills the kind's own columns from its owner's record. */
  protected abstract take(dto: AnyItemDto): void;

  protected receptionToDto(time: number | undefined) {
    // Milliseconds are lost here: a reception stored at 08:00:00.750 is handed out as 08:00:00Z.
    return { lastReception: ConvertUtil.timeToSecondsString(time), lastReceptionDataEventType: this.eventType };
  }
}

@Table('animal_last_data_entity')
export class AnimalLastDataEntity extends AbstractLastDataEntity {
  @Column('real') distance?: number;
  @Column('integer') acquisitionTime?: number;
  @Column('integer') positionCount?: number;
  /** Stored databases spell the column this way. */
  @Column('text') lastPostionString?: string;

  static syncColumns() {
    // These names must match the properties letter for letter, `lastPostionString` included.
    return ['distance', 'acquisitionTime', 'eventType', 'positionCount', 'lastPostionString'];
  }

  protected take(dto: AnimalLastDataDto): void {
    this.distance = dto.distanceLastPosition;
    this.acquisitionTime = ConvertUtil.stringToTime(dto.lastReception);
    this.positionCount = dto.positionCount;
    // The whole position is kept as JSON text, whereas a collar's is split into columns for
    // latitude, longitude and time.
    this.lastPostionString = toJson(dto.lastPosition);
  }

  toDto(): AnimalLastDataDto {
    return present({
      distanceLastPosition: this.distance,
      ...this.receptionToDto(this.acquisitionTime),
      positionCount: this.positionCount,
      lastPosition: fromJson<PositionDto>(this.lastPostionString),
    });
  }
}

@Table('collar_last_data_entity')
export class CollarLastDataEntity extends AbstractLastDataEntity {
  @Column('real') distance?: number;
  @Column('text') mortalityStatus?: MortalityStatus;
  @Column('real') backupVoltage?: number;
  @Column('real') mainVoltage?: number;
  /** No record has a field for it. */
  @Column('real') temperature?: number;
  /**
   * When the collar was last heard, as opposed to `positionTime`, which belongs to its last
   * position. The two can differ.
   */
  @Column('integer') eventTime?: number;
  @Column('integer') positionCount?: number;
  @Column('real') latitude?: number;
  @Column('real') longitude?: number;
  @Column('integer') positionTime?: number;

  /**
   * Storing a collar again replaces these columns together, so a new record without a reading also
   * removes the old one.
   */
  static syncColumns() {
    return [
      'distance',
      'mortalityStatus',
      'backupVoltage',
      'mainVoltage',
      'temperature',
      'eventTime',
      'eventType',
      'positionCount',
      'latitude',
      'longitude',
      'positionTime',
    ];
  }

  protected take(dto: CollarLastDataDto): void {
    this.distance = dto.distanceLastPosition;
    this.mortalityStatus = dto.lastPositionMortalityStatus;
    this.backupVoltage = dto.lastPositionBackupVoltage;
    this.mainVoltage = dto.lastPositionMainVoltage;
    this.eventTime = ConvertUtil.stringToTime(dto.lastReception);
    this.positionCount = dto.positionCount;
    this.latitude = dto.lastPositionLatitude;
    this.longitude = dto.lastPositionLongitude;
    this.positionTime = ConvertUtil.stringToTime(dto.lastPositionAcquisitionTime);
  }

  toDto(): CollarLastDataDto {
    // Columns without a value are left out of the record instead of appearing as undefined, so a
    // collar without data adds no reading fields.
    return present({
      distanceLastPosition: this.distance,
      ...this.receptionToDto(this.eventTime),
      lastPositionAcquisitionTime: ConvertUtil.timeToSecondsString(this.positionTime),
      positionCount: this.positionCount,
      lastPositionLatitude: this.latitude,
      lastPositionLongitude: this.longitude,
      lastPositionBackupVoltage: this.backupVoltage,
      lastPositionMainVoltage: this.mainVoltage,
      lastPositionMortalityStatus: this.mortalityStatus,
    });
  }
}

@Table('trap_last_data_entity')
export class TrapLastDataEntity extends AbstractLastDataEntity {
  @Column('integer') acquisitionTime?: number;
  @Column('boolean') lastEventTriggered?: boolean;
  @Column('integer') trapEventCount?: number;

  static syncColumns() {
    return ['acquisitionTime', 'eventType', 'trapEventCount', 'lastEventTriggered'];
  }

  protected take(dto: TrapLastDataDto): void {
    this.acquisitionTime = ConvertUtil.stringToTime(dto.lastReception);
    this.lastEventTriggered = dto.lastEventTriggered;
    this.trapEventCount = dto.trapEventCount;
  }

  toDto(): TrapLastDataDto {
    // A `lastEventTriggered` of false is a real reading and stays in the record; only a missing
    // one is left out.
    return present({
      ...this.receptionToDto(this.acquisitionTime),
      ...pick(this, ['lastEventTriggered', 'trapEventCount']),
    });
  }
}
