/*
 * Keeps one row for each motion file, identified by the file name, and converts it to and from its
 * dto. Writing and reading both pass through storedFields, which copies a fixed list of fields.
 * The full path is put together on access from the folder in use at that moment.
 */
import { join } from 'node:path';
import type { MotionBinFormat, MotionDataType } from '#common/records/enumerations/motion';
import type { MotionBinDto } from '#common/records/motion/motion-file';
import { ConvertUtil } from '#desktop/support/convert.util';
import { FileUtil } from '#desktop/support/file.util';
import { LibService } from '../../lib.service';
import { Column, Table } from '../../schema/decorators';

/**
 * The dto without its path, the one part that the row does not keep.
 */
type StoredBin = Omit<MotionBinDto, 'filePath'>;

/** A file in the motion folder. Times are milliseconds since 1970. */
@Table('motion_bin_entity')
export class MotionBinEntity {
  @Column('text') name!: string;
  @Column('text') dataType!: MotionDataType;
  @Column('text') format!: MotionBinFormat;
  @Column('integer') collarId!: number;
  @Column('integer') readTime!: number;
  @Column('integer') numberOfSectors!: number;
  @Column('integer') numberOfBlocks!: number;
  @Column('integer') latestSectorTime!: number;
  /** Empty while the file waits for a scan, and 0 while sectors that are already counted wait for one. */
  @Column('integer') scanTimestamp?: number;
  @Column('boolean') isV2!: boolean;
  @Column('boolean') exported?: boolean;
  @Column('integer') uploadTimestamp?: number;
  @Column('integer') compressedSize?: number;
  @Column('integer') firstTimestamp?: number;
  @Column('boolean') hasHeader?: boolean;

  /** From a name alone, the bin has nothing else. */
  constructor(bin: StoredBin | string) {
    // Copying the fields by list matters here: a caller's object may carry a filePath at run time,
    // and Object.assign would throw on it because the class has only a getter for that name.
    Object.assign(this, typeof bin === 'string' ? { name: bin } : storedFields(bin));
  }

  static fromDto(dto: StoredBin): MotionBinEntity {
    return new MotionBinEntity(dto);
  }

  static fromPath(path: string): MotionBinEntity {
    // The folder is dropped, so a path that names an earlier folder still leads to the same row.
    return new MotionBinEntity(FileUtil.nameFromPath(path));
  }

  static primaryKeys() {
    return ['name'];
  }

  static isSqliteOnly() {
    return true;
  }

  /** Not stored, so that the motion folder can move. */
  get filePath(): string {
    return join(LibService.motionConnection().motionBinPath, this.name);
  }

  toDto(): MotionBinDto {
    // The overrides must follow the spread to take effect. They turn 0 into undefined, so a
    // scanTimestamp of 0 and an empty one look the same in the dto.
    return ConvertUtil.deleteEmpty({
      ...storedFields(this),
      filePath: this.filePath,
      firstTimestamp: this.firstTimestamp || undefined,
      scanTimestamp: this.scanTimestamp || undefined,
      uploadTimestamp: this.uploadTimestamp || undefined,
      compressedSize: this.compressedSize || undefined,
    });
  }
}

/**
 * An optional field that is forgotten here gives no type error, but it is lost both when writing
 * and when reading.
 */
function storedFields(bin: StoredBin): StoredBin {
  return {
    name: bin.name,
    collarId: bin.collarId,
    dataType: bin.dataType,
    format: bin.format,
    readTime: bin.readTime,
    numberOfSectors: bin.numberOfSectors,
    numberOfBlocks: bin.numberOfBlocks,
    latestSectorTime: bin.latestSectorTime,
    firstTimestamp: bin.firstTimestamp,
    hasHeader: bin.hasHeader,
    isV2: bin.isV2,
    exported: bin.exported,
    scanTimestamp: bin.scanTimestamp,
    uploadTimestamp: bin.uploadTimestamp,
    compressedSize: bin.compressedSize,
  };
}
