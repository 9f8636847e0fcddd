/*
 * Stores one recording of a motion file and links it to the row of that file. On the way in, the
 * two dates give the duration and the file path shrinks to the name that links the rows. On the
 * way out, the path, collar, data type and format are taken from the joined bin, not from the
 * session.
 */
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { ConvertUtil } from '#desktop/support/convert.util';
import { TimeUtil } from '#desktop/support/time.util';
import { BelongsTo, Column, Table } from '../../schema/decorators';
import { MotionBinEntity } from './motion-bin.entity';

/** One continuous recording inside a motion file. */
@Table('motion_session_entity')
export class MotionSessionEntity {
  @Column('integer', { generated: true }) id!: number;
  @Column('text') startDate!: string;
  @Column('text') endDate!: string;
  @Column('integer') startSector!: number;
  @Column('integer') endSector!: number;
  @Column('integer') sampleRate!: number;
  @Column('integer') sensorRange?: number;
  @Column('boolean') isFullResolution?: boolean;
  @Column('text') binName!: string;
  @Column('boolean') isMagXShift?: boolean;
  /** Milliseconds. */
  @Column('integer') duration?: number;
  @BelongsTo(() => MotionBinEntity, 'binName') bin!: MotionBinEntity;

  constructor(dto: Partial<MotionSessionDto>) {
    // An id of 0 means not stored yet and becomes undefined, so that the database assigns one.
    Object.assign(this, recordingFields(dto), { id: dto.id || undefined });
    if (dto.startDate && dto.endDate) {
      // Needs both dates, so an entity made by fromId has no duration. Two hours give 7200000.
      this.duration = TimeUtil.duration(dto.startDate, dto.endDate);
    }
    if (dto.binFilePath) {
      // This bin knows only its name. The collar, data type and format of the dto are not copied,
      // since they belong to the bin's own row.
      this.bin = MotionBinEntity.fromPath(dto.binFilePath);
      this.binName = this.bin.name;
    }
  }

  static fromDto(dto: MotionSessionDto): MotionSessionEntity {
    return new MotionSessionEntity(dto);
  }

  static fromDtos(dtos: readonly MotionSessionDto[]): MotionSessionEntity[] {
    return dtos.map(MotionSessionEntity.fromDto);
  }

  static fromId(id: number): MotionSessionEntity {
    return new MotionSessionEntity({ id });
  }

  static joinColumns() {
    return ['bin'];
  }

  static isSqliteOnly() {
    return true;
  }

  toDto(): MotionSessionDto {
    // Needs the bin to be joined, as joinColumns asks: without one, this destructuring throws.
    const { filePath: binFilePath, collarId, dataType, format: binFormat } = this.bin;
    return ConvertUtil.deleteEmpty({
      id: this.id,
      binFilePath,
      collarId,
      dataType,
      binFormat,
      ...recordingFields<MotionSessionEntity>(this),
    });
  }
}

/**
 * The id is excluded because the constructor treats it separately.
 */
type RecordingField = Exclude<keyof MotionSessionDto & keyof MotionSessionEntity, 'id'>;

function recordingFields<Session extends Partial<MotionSessionDto>>(session: Session): Pick<Session, RecordingField> {
  const { startDate, endDate, startSector, endSector, sampleRate, sensorRange, isFullResolution, isMagXShift } =
    session;
  return { startDate, endDate, startSector, endSector, sampleRate, sensorRange, isFullResolution, isMagXShift };
}
