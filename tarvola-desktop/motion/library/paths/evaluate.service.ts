import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import { BasicCalc } from '../calc/basic.calc';
import { CoordinateCalc } from '../calc/coordinate.calc';
import { ConfigService } from '../config/config.service';
import { UserDeadReckoningConfig, type DeadReckoningSettings } from '../config/dead-reckoning.config';
import { TimeUtil } from '../foundation/time.util';
import { OutputService, type DrOutput } from '../outputs/output.service';
import { PositionHelpService, type TimedPosition } from '../positions/position-help.service';
import type { DatedCoordinate, SegmentResult } from './dr-data';

/** Metres between the held-out fixes and the path: each one, and their mean. */
export interface HeldOutCost {
  cost: number;
  costs: number[];
}

export interface Evaluation extends HeldOutCost, Pick<DrOutput, 'kml' | 'geoJson'> {
  /** The fixes of the path, and between them where the path was at the time of each held-out fix. */
  path: DatedCoordinate[];
}

/** Answers where a segment's path was at ascending times. */
function pathFollower({ startPosition, coordinates }: SegmentResult): (fix: TimedPosition) => DatedCoordinate {
  const points = [startPosition, ...coordinates];
  let next = 1;
  return ({ time, date }) => {
    while (next < points.length - 1 && TimeUtil.fromString(points[next].date) < time) next++;
    const [from, to] = [points[next - 1], points[next]];
    const fraction = BasicCalc.dateFraction(from.date, to.date, date) || 0;
    const latitude = BasicCalc.interpolate(from.latitude, to.latitude, fraction);
    // A step across the date line is a short one.
    const longitude = from.longitude + (((to.longitude - from.longitude + 540) % 360) - 180) * fraction;
    return { latitude, longitude, date };
  };
}

export class EvaluateService {
  /** `fixes` are those that the path was closed onto and, between them, those that were held out. */
  static do(fixes: DrPositionDto[], result: SegmentResult[], output?: DeadReckoningSettings['output']): Evaluation {
    const positions = PositionHelpService.to_(fixes);
    const path: DatedCoordinate[] = result.slice(0, 1).map(({ startPosition }) => startPosition);
    const costs: number[] = [];
    let next = 1;
    for (const segment of result) {
      const pathAt = pathFollower(segment);
      for (; next < positions.length && positions[next].time < segment.endPosition.time; next++) {
        const point = pathAt(positions[next]);
        path.push(point);
        costs.push(CoordinateCalc.degDistance(point, positions[next]));
      }
      if (positions[next]?.time === segment.endPosition.time) next++;
      path.push(segment.endPosition);
    }
    const evaluation = { path, costs, cost: BasicCalc.average(costs) };
    if (!output) return evaluation;

    const configBefore = ConfigService.copy(UserDeadReckoningConfig);
    try {
      ConfigService.setDeadReckoning({ output });
      return {
        ...evaluation,
        ...(output.kml && { kml: OutputService.kml(result, positions, path) }),
        ...(output.geoJson && { geoJson: OutputService.geoJson(result, positions, path) }),
      };
    } finally {
      ConfigService.setDeadReckoning(configBefore);
    }
  }
}
