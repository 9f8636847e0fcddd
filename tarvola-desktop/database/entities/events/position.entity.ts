/*
 * Stores positions, with coordinates and fix details either computed here or taken from the cloud.
 * Local records bring raw coordinates and satellite channels, from which the hardware calculation
 * fills in the rest; cloud records arrive with those values. The column groups at the top serve
 * both the list of columns a local row may update and the conditions under which each group may
 * overwrite a stored row.
 */
import type { FixType, LightCondition, MortalityStatus } from '#common/records/enumerations/event';
import type { PositionDto } from '#common/records/events/position';
import { CalculateHardware } from '#desktop/device-facts/calculate.hardware';
import { Column, Table } from '../../schema/decorators';
import { AbstractEventEntity } from './abstract-event.entity';
import { packSatChannels } from './sat-channels';

/**
 * These describe one place in several forms and share one condition, so a row cannot end up with
 * the latitude of one fix and the UTM values of another.
 */
const PLACE_COLUMNS = [
  'ecefX',
  'ecefY',
  'ecefZ',
  'latitude',
  'longitude',
  'altitude',
  'utmEasting',
  'utmNorthing',
  'utmZone',
  'utmLetter',
];
const FIX_COLUMNS = ['fixType', 'isValid', 'lightCondition'];
const SATELLITE_COLUMNS = ['satCount', 'satChannels'];

@Table('position_entity')
export class PositionEntity extends AbstractEventEntity {
  @Column('integer') ecefX?: number;
  @Column('integer') ecefY?: number;
  @Column('integer') ecefZ?: number;
  @Column('real') latitude?: number;
  @Column('real') longitude?: number;
  @Column('real') altitude?: number;
  @Column('real') dop?: number;
  @Column('text') fixType?: FixType;
  @Column('real') positionError?: number;
  @Column('text') mortalityStatus?: MortalityStatus;
  @Column('real') activity?: number;
  @Column('real') mainVoltage?: number;
  @Column('real') backupVoltage?: number;
  @Column('real') temperature?: number;
  @Column('text') lightCondition?: LightCondition;
  @Column('integer') utmEasting?: number;
  @Column('integer') utmNorthing?: number;
  @Column('integer') utmZone?: number;
  @Column('text') utmLetter?: string;
  @Column('boolean', { default: false }) isValid?: boolean;
  @Column('integer') satCount?: number;
  @Column('text') satChannels?: string;

  constructor(dto: PositionDto, isCsv = false) {
    super(dto, isCsv);
    this.ecefX = dto.ecefX;
    this.ecefY = dto.ecefY;
    this.ecefZ = dto.ecefZ;
    this.dop = dto.dop;
    this.fixType = dto.fixType;
    this.activity = dto.activity;
    this.temperature = dto.temperature;
    this.positionError = dto.positionError;
    this.mainVoltage = dto.mainVoltage;
    this.backupVoltage = dto.backupVoltage;
    this.mortalityStatus = dto.mortalityStatus;
    this.satChannels = packSatChannels(dto);
    if (this.isLocal) {
      // The calculation is handed nothing but this row, so the raw coordinates, the fix type and
      // the packed channels have to be assigned before it.
      CalculateHardware.position(this);
    } else {
      this.latitude = dto.latitude;
      this.longitude = dto.longitude;
      this.altitude = dto.altitude;
      this.satCount = dto.satCount;
      this.lightCondition = dto.lightCondition;
      this.utmEasting = dto.utmEasting;
      this.utmNorthing = dto.utmNorthing;
      this.utmZone = dto.utmZone;
      this.utmLetter = dto.utmLetter;
      // An explicit false from the cloud stands. Without the field the latitude decides, and the
      // comparison with null lets a latitude of 0 count as valid.
      this.isValid = dto.isValid ?? dto.latitude != null;
    }
  }

  static override syncColumns() {
    return [...super.syncColumns(), 'mortalityStatus'];
  }

  /**
   * The computed columns may change when a position is imported again, within the limits that
   * `guardedColumns` sets.
   */
  static override localSyncColumns() {
    return [...super.localSyncColumns(), ...PLACE_COLUMNS, ...FIX_COLUMNS, ...SATELLITE_COLUMNS];
  }

  /**
   * A position without coordinates must not wipe a stored fix, nor one without satellites the stored ones. What the cloud
   * says of a fix stands; only a position that had none takes that over too, or one that has been valid since the clock
   * of this computer was put right.
   */
  static guardedColumns() {
    // In an upsert the table name stands for the stored row and `excluded` for the incoming one.
    // The quotes keep the capitals of the column names where a database would fold them to lower
    // case.
    const isNew = 'position_entity.latitude is null';
    const isValidNow = 'position_entity."idData" is null and excluded."isValid"';
    // A stored row without latitude takes over place and fix details together. One with a latitude
    // but no cloud id takes new fix details only from a valid position, and one with both keeps
    // its own. For satellites, an incoming count of 0 leaves a stored 7 alone, and so does a null
    // count, as the comparison is then not true.
    return [
      { columns: PLACE_COLUMNS, condition: 'excluded.latitude is not null' },
      { columns: FIX_COLUMNS, condition: `excluded.latitude is not null and (${isNew} or ${isValidNow})` },
      { columns: SATELLITE_COLUMNS, condition: 'excluded."satCount" > 0' },
    ];
  }
}
