/*
 * Converts the path segments of a calibration to table rows and back. The constructor flattens the
 * two end positions into date and coordinate columns and turns each numeric series into bytes, and
 * toDto reverses both steps. The bytes carry no element type, so the typed array picked in toDto
 * must match the one the series had when it was written. Writing and reading both build the
 * statistics column names from SEGMENT_STATISTICS, so that list and the columns have to agree.
 */
import { type DrSegmentDto, SEGMENT_STATISTICS } from '#common/records/motion/segment';
import { ConvertUtil } from '#desktop/support/convert.util';
import { Column, Table } from '../../schema/decorators';

/** One path segment of a calibration. Each binary column holds the bare little-endian elements of one series. */
@Table('dr_data_entity')
export class DrDataEntity {
  @Column('integer', { generated: true }) id!: number;
  @Column('integer') calibrationId: number;
  @Column('text') startDate: string;
  @Column('real') startLatitude: number;
  @Column('real') startLongitude: number;
  @Column('text') endDate: string;
  @Column('real') endLatitude: number;
  @Column('real') endLongitude: number;
  @Column('real') cost?: number;
  /**
   * Read back as 64-bit floats, like both path vectors. The distance and the statistics are 32-bit
   * floats, and dataCount is 32-bit integers.
   */
  @Column('binary') time: Uint8Array;
  @Column('binary') pathVectorX: Uint8Array;
  @Column('binary') pathVectorY: Uint8Array;
  @Column('binary') distance: Uint8Array;
  @Column('binary') dataCount: Uint8Array;
  @Column('binary') rollAvg?: Uint8Array;
  @Column('binary') rollDelta?: Uint8Array;
  @Column('binary') pitchAvg?: Uint8Array;
  @Column('binary') pitchDelta?: Uint8Array;
  @Column('binary') vedbaAvg?: Uint8Array;
  @Column('binary') vedbaDelta?: Uint8Array;
  @Column('binary') headingXAvg?: Uint8Array;
  @Column('binary') headingXDelta?: Uint8Array;
  @Column('binary') headingYAvg?: Uint8Array;
  @Column('binary') headingYDelta?: Uint8Array;

  /**
   * The calibration id is a separate argument because it belongs to the row alone: toDto does not
   * give it back. The generated id is left unset.
   */
  constructor({ startPosition, endPosition, ...segment }: DrSegmentDto, calibrationId: number) {
    this.calibrationId = calibrationId;
    this.startDate = startPosition.acquisitionTime;
    this.startLatitude = startPosition.latitude;
    this.startLongitude = startPosition.longitude;
    this.endDate = endPosition.acquisitionTime;
    this.endLatitude = endPosition.latitude;
    this.endLongitude = endPosition.longitude;
    this.cost = segment.cost;
    this.time = ConvertUtil.toBuffer(segment.time);
    this.pathVectorX = ConvertUtil.toBuffer(segment.pathVector[0]);
    this.pathVectorY = ConvertUtil.toBuffer(segment.pathVector[1]);
    this.distance = ConvertUtil.toBuffer(segment.distance);
    this.dataCount = ConvertUtil.toBuffer(segment.dataCount);
    // For the name roll this fills rollAvg and rollDelta. A statistic that the segment lacks hands
    // undefined to the converter instead of throwing.
    for (const name of SEGMENT_STATISTICS) {
      this[`${name}Avg`] = ConvertUtil.toBuffer(segment.stats[name]?.average);
      this[`${name}Delta`] = ConvertUtil.toBuffer(segment.stats[name]?.delta);
    }
  }

  static fromDto(dto: DrSegmentDto, calibrationId: number): DrDataEntity {
    return new DrDataEntity(dto, calibrationId);
  }

  static fromDtos(dtos: readonly DrSegmentDto[], calibrationId: number): DrDataEntity[] {
    return dtos.map((dto) => new DrDataEntity(dto, calibrationId));
  }

  static isSqliteOnly() {
    return true;
  }

  toDto(): DrSegmentDto {
    const doubles = (bytes: Uint8Array) => ConvertUtil.toTypedArray(bytes, Float64Array);
    const singles = (bytes: Uint8Array) => ConvertUtil.toTypedArray(bytes, Float32Array);
    const stats: DrSegmentDto['stats'] = {};
    for (const name of SEGMENT_STATISTICS) {
      const average = this[`${name}Avg`];
      const delta = this[`${name}Delta`];
      // Both halves are needed: if one column is missing, the statistic is left out of stats
      // instead of coming back half filled. An array of zero bytes still counts as present.
      if (average && delta) {
        stats[name] = { average: singles(average), delta: singles(delta) };
      }
    }
    return {
      time: doubles(this.time),
      pathVector: [doubles(this.pathVectorX), doubles(this.pathVectorY)],
      distance: singles(this.distance),
      dataCount: ConvertUtil.toTypedArray(this.dataCount, Int32Array),
      stats,
      cost: this.cost,
      startPosition: { latitude: this.startLatitude, longitude: this.startLongitude, acquisitionTime: this.startDate },
      endPosition: { latitude: this.endLatitude, longitude: this.endLongitude, acquisitionTime: this.endDate },
    };
  }
}
