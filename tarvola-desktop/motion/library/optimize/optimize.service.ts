import { AttitudeService } from '../attitude/attitude.service';
import { FloatCalc } from '../calc/float.calc';
import { XYDataCalc } from '../calc/xy-data.calc';
import type { OptimizeRecord } from '../calibration/calibration-result';
import { OptimizeConfig } from '../config/optimize.config';
import { ArrayUtil } from '../foundation/array.util';
import { ErrorEnum } from '../foundation/enums';
import type { BigXY } from '../foundation/types';
import { PositionHelpService } from '../positions/position-help.service';
import { OptimizeAngleService, OptimizeSingleVelocitorService, OptimizeVelocitorService } from './searches';

/** One displacement for each segment. */
interface Paths {
  /** From fix to fix. */
  position: BigXY;
  /** As modelled: always the sum of `singles`. */
  full: BigXY;
  /** The share of each speed bin. */
  singles: BigXY[];
}

const unbuilt = (position: BigXY): Paths => ({ position, full: ArrayUtil.BigXY(0), singles: [] });

/** Fits the speed factors and the heading angle so that the compact grid comes closest to the GPS displacements. */
export class OptimizeService {
  static paths = unbuilt(ArrayUtil.BigXY(0));
  private static record?: OptimizeRecord;

  /** Every optimisation goes on from here and changes it in place. */
  static get result(): OptimizeRecord {
    if (!OptimizeService.record) throw ErrorEnum.INVALID_CALIBRATION;
    return OptimizeService.record;
  }

  /** A fresh start for the current fixes. */
  static set(): void {
    const { step, init } = OptimizeConfig.velocitor;
    const position = ArrayUtil.shareBigXY(PositionHelpService.vectors());
    const gpsDistances = XYDataCalc.magnitude(position);
    const start = {
      velocitors: new Float64Array(step.count + 1).fill(init),
      angle: 0,
      gpsDistances,
      gpsDistance: FloatCalc.average(gpsDistances),
      costs: new Float64Array(0),
      cost: NaN,
      pathDistances: new Float32Array(0),
      pathDistance: NaN,
    };
    OptimizeService.resume(start, position);
  }

  /** Takes over a record that another thread or an earlier step has left. */
  static resume(record: OptimizeRecord, position = OptimizeService.paths.position): void {
    OptimizeService.record = record;
    OptimizeService.paths = unbuilt(position);
  }

  static unset(): void {
    OptimizeService.record = undefined;
    OptimizeService.paths = unbuilt(ArrayUtil.BigXY(0));
  }

  static do(): OptimizeRecord {
    return OptimizeService.optimize(OptimizeConfig.loops.normal);
  }

  static fast(): OptimizeRecord {
    return OptimizeService.optimize(OptimizeConfig.loops.fast);
  }

  /** Gives up the speed bins that hardly contribute, and fits the rest again. */
  static cut(): OptimizeRecord {
    const { result } = OptimizeService;
    result.velocitors = result.velocitors.map((factor) => (factor < OptimizeConfig.velocitor.cutoff ? 0 : factor));
    return OptimizeService.do();
  }

  private static optimize(passes: number): OptimizeRecord {
    const { result, paths } = OptimizeService;
    OptimizeService.buildPaths();
    OptimizeService.measure();
    OptimizeAngleService.do();
    if (OptimizeConfig.velocitor.enabled) OptimizeService.fitVelocitors(passes);
    OptimizeService.measure();
    result.pathDistances = XYDataCalc.magnitude(paths.full);
    result.pathDistance = FloatCalc.average(result.pathDistances);
    return result;
  }

  private static fitVelocitors(passes: number): void {
    const { result } = OptimizeService;
    OptimizeVelocitorService.do();
    for (let pass = 0; pass < passes; pass++) {
      const costBefore = result.cost;
      result.velocitors.forEach((factor, bin) => {
        if (factor === 0) return;
        OptimizeSingleVelocitorService.do(bin);
        OptimizeVelocitorService.do();
      });
      OptimizeAngleService.do();
      if (!(result.cost < costBefore)) return;
    }
  }

  private static buildPaths(): void {
    const { result, paths } = OptimizeService;
    const { velocitors, angle } = result;
    const ofBin = (sums: Float64Array, bin: number) =>
      Float64Array.from(paths.position[0], (_, segment) => sums[segment * velocitors.length + bin] * velocitors[bin]);
    const [x, y] = AttitudeService.compactResult;
    paths.singles = Array.from(velocitors, (_, bin) => XYDataCalc.rotate<BigXY>([ofBin(x, bin), ofBin(y, bin)], angle));
    paths.full = ArrayUtil.BigXY(paths.position[0].length);
    for (const single of paths.singles) XYDataCalc.adds(paths.full, single);
  }

  private static measure(): void {
    const { result, paths } = OptimizeService;
    result.costs = XYDataCalc.distance(paths.full, paths.position);
    result.cost = FloatCalc.average(result.costs);
  }
}
