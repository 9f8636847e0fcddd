/*
 * Turns event records into table rows and back for the event classes built on it. The constructor
 * sorts a record into one of three sources (cloud, device read or imported file) and fills the
 * shared columns to suit; subclasses call it first and then branch on the `isLocal` it has set.
 * The static factories run that constructor on whichever class they are called on. The way back
 * walks the table's column list, so it also covers the columns that subclasses add.
 */
import type { DataUploadSource, ExtendedMessageType, OriginCode } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { EventDto } from '#common/records/events/event';
import { ConvertUtil } from '#desktop/support/convert.util';
import { Column } from '../../schema/decorators';
import { classOf, fieldOf, type RowClass, setField } from '../../schema/row-class';
import { tableOf } from '../../schema/table';
import { eventKey, isLocalEvent, type KeyForm } from './event-key';
import { unpackSatChannels } from './sat-channels';

/**
 * Types the `this` of the factories below: they can be called only on a concrete class whose
 * constructor takes a record and the import flag.
 */
interface EventConstructor extends RowClass<AbstractEventEntity> {
  new (dto: AnyEventDto, isCsv?: boolean): AbstractEventEntity;
}

/** The columns and conversions that all ten event tables share. Times are milliseconds since 1970. */
export abstract class AbstractEventEntity {
  @Column('text') composite: string;
  /** Undefined marks a local row for the upsert; a cloud record without a number gives null. */
  @Column('integer') idData?: number | null;
  @Column('integer') idDevice: number;
  @Column('integer') idSensor?: number;
  @Column('integer') rawMessageId?: number;
  @Column('integer') acquisitionTime?: number;
  @Column('integer') scts?: number;
  /** Microseconds. */
  @Column('integer') insertTs?: number;
  @Column('text', { default: '' }) originCode?: OriginCode;
  @Column('text') dataUploadSource?: DataUploadSource;
  @Column('text') extendedMessageType?: ExtendedMessageType;
  @Column('boolean') isLocal?: boolean;
  @Column('boolean') isUploaded?: boolean;
  @Column('integer') downloadTs?: number;

  protected constructor(dto: EventDto, isCsv: boolean, keyForm?: KeyForm) {
    this.composite = eventKey(dto, keyForm);
    this.idDevice = dto.idDevice;
    this.idSensor = dto.idSensor;
    this.originCode = dto.originCode;
    this.extendedMessageType = dto.extendedMessageType;
    this.acquisitionTime = ConvertUtil.stringToTime(dto.acquisitionTime);
    this.scts = ConvertUtil.stringToTime(dto.scts);
    // Cloud rows start with false as well; that does no harm, as `isSynced` looks at this flag
    // only together with `isLocal`.
    this.isUploaded = false;
    this.isLocal = isCsv || isLocalEvent(dto);
    if (!this.isLocal) {
      // The `?? null` keeps a cloud row apart from a local one, whose `idData` stays undefined,
      // even when the cloud sent the field empty.
      this.idData = dto.idData ?? null;
      this.insertTs = ConvertUtil.stringToMicroTime(dto.insertTs);
      this.dataUploadSource = dto.dataUploadSource;
      this.rawMessageId = dto.rawMessageId;
    } else if (!isCsv) {
      // A record read from a device takes its `scts` as the download time; an imported one gets no
      // download time.
      this.downloadTs = this.scts;
    }
  }

  static fromDto<Class extends EventConstructor>(this: Class, dto: AnyEventDto): Class['prototype'] {
    return new this(dto);
  }

  static fromDtos<Class extends EventConstructor>(this: Class, dtos: readonly AnyEventDto[]): Class['prototype'][] {
    return dtos.map((dto) => new this(dto));
  }

  /** Rows from the records of an imported file. */
  static fromCsvDtos<Class extends EventConstructor>(this: Class, dtos: readonly AnyEventDto[]): Class['prototype'][] {
    return dtos.map((dto) => new this(dto, true));
  }

  static syncColumns(): string[] {
    // Subclasses extend this list through `super`, so a column added here reaches them too.
    return ['idData', 'dataUploadSource', 'insertTs', 'rawMessageId'];
  }

  static localSyncColumns(): string[] {
    return ['isLocal', 'downloadTs'];
  }

  /** The transfer record of whichever columns a query has selected. */
  static rawToDto(this: RowClass, raw: object): AnyEventDto {
    return toRecord(this, raw);
  }

  toDto(): AnyEventDto {
    // Unlike `rawToDto`, this leaves `rawMessageId` out of the record.
    return toRecord(classOf(this), this, 'rawMessageId');
  }
}

function toRecord(rowClass: RowClass, row: object, omitted?: string): AnyEventDto {
  const record = {} as AnyEventDto;
  // A new column needs a case below only if its stored form differs from that of the record;
  // otherwise the default copies it under its own name.
  for (const { name, kind } of tableOf(rowClass).columns) {
    const value = fieldOf(row, name);
    // Skips null and undefined alone: 0, false and an empty string still reach the record.
    if (value == null || name === omitted) {
      continue;
    }
    switch (name) {
      case 'composite':
      // The key stays inside the database, and the two flags leave it only combined, as
      // `isSynced`.
      case 'isLocal':
      case 'isUploaded':
        break;
      case 'acquisitionTime':
      case 'scts':
      case 'downloadTs':
        record[name] = ConvertUtil.timeToString(Number(value));
        break;
      case 'insertTs':
        record[name] = ConvertUtil.microTimeToMicroString(Number(value));
        break;
      // One packed text column is spread over many fields of the record here.
      case 'satChannels':
        unpackSatChannels(String(value), record);
        break;
      default:
        setField(record, name, kind === 'boolean' ? Boolean(value) : value);
    }
  }
  const flag = (name: string) => ConvertUtil.numberToBoolean(fieldOf(row, name));
  // Only a row that is certainly local and certainly not uploaded counts as unsynced. A cloud row
  // with `isLocal` false and `isUploaded` false is therefore synced.
  record.isSynced = !(flag('isLocal') === true && flag('isUploaded') === false);
  return record;
}
