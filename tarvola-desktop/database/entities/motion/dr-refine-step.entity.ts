/*
 * Flattens one refinement trial, with its one or two cost results, into a single row and rebuilds
 * the nested form on reading. The first result is required and fills the plain columns; the
 * optional second one fills those that end in 2. Timestamps are numbers in the dto and text in the
 * row, so each direction converts them.
 */
import type { DrRefineStepDto } from '#common/records/motion/calibration';
import { ConvertUtil } from '#desktop/support/convert.util';
import { Column, Table } from '../../schema/decorators';

/** One trial of a calibration's refinement. Values that are switches are stored, and come back, as 1 and 0. */
@Table('dr_refine_step_entity')
export class DrRefineStepEntity {
  @Column('integer', { generated: true }) id!: number;
  @Column('integer') calibrationId: number;
  @Column('text') key: string;
  @Column('integer') index?: number;
  @Column('real') step: number;
  @Column('real') set?: number;
  @Column('boolean') useCost2?: boolean;
  @Column('real') value: number;
  @Column('real') cost: number;
  @Column('real') deltaCost: number;
  @Column('text') timestamp: string;
  @Column('integer') duration: number;
  @Column('real') cost2?: number;
  @Column('real') deltaCost2?: number;
  @Column('text') timestamp2?: string;
  @Column('integer') duration2?: number;
  @Column('boolean') isImproved: boolean;
  @Column('text') secondKey?: string;
  @Column('real') secondValue?: number;

  constructor({ result, result2, ...dto }: DrRefineStepDto) {
    this.calibrationId = dto.calibrationId;
    this.key = dto.key;
    this.index = dto.index;
    this.step = dto.step;
    // Number alone would turn a missing value into NaN, so the optional set goes through
    // ConvertUtil.do, while the required value is converted directly.
    this.set = ConvertUtil.do(dto.set, Number);
    // A trial without this flag is stored as false, so it comes back with a flag that the original
    // dto did not have.
    this.useCost2 = dto.useCost2 ?? false;
    this.value = Number(dto.value);
    this.cost = result.cost;
    this.deltaCost = result.deltaCost;
    this.timestamp = ConvertUtil.timeToString(result.timestamp);
    this.duration = result.duration;
    this.cost2 = result2?.cost;
    this.deltaCost2 = result2?.deltaCost;
    this.timestamp2 = ConvertUtil.timeToString(result2?.timestamp);
    this.duration2 = result2?.duration;
    this.isImproved = dto.didImprove;
    this.secondKey = dto.secondKey;
    this.secondValue = ConvertUtil.do(dto.secondValue, Number);
  }

  /**
   * Names the class instead of using this, so it can be handed straight to map as a callback.
   */
  static fromDto(dto: DrRefineStepDto): DrRefineStepEntity {
    return new DrRefineStepEntity(dto);
  }

  static isSqliteOnly() {
    return true;
  }

  toDto(): DrRefineStepDto {
    const { cost, deltaCost, duration, cost2, deltaCost2 = 0, timestamp2, duration2 = 0 } = this;
    // The second result hangs on cost2: without it, result2 stays undefined whatever the other
    // three columns hold.
    return ConvertUtil.deleteEmpty({
      calibrationId: this.calibrationId,
      key: this.key,
      index: this.index,
      step: this.step,
      set: this.set,
      useCost2: this.useCost2,
      value: this.value,
      secondKey: this.secondKey,
      secondValue: this.secondValue,
      result: { cost, deltaCost, timestamp: ConvertUtil.stringToTime(this.timestamp), duration },
      result2: cost2
        ? {
            cost: cost2,
            deltaCost: deltaCost2,
            timestamp: ConvertUtil.stringToTime(timestamp2) ?? 0,
            duration: duration2,
          }
        : undefined,
      didImprove: this.isImproved,
    });
  }
}
