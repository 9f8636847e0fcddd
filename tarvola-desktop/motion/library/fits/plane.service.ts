/*
 * Poses the fit of a plane through the origin with two free slopes. Holding the third component of
 * the normal at 1 fixes its scale, but leaves planes that contain the z axis out of reach.
 */
import { XYZCalc } from '../calc/xyz.calc';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import type { XYZ } from '../foundation/types';
import { fitService, withRootMode } from './fit-service';

/** A plane through the origin; the parameters (px, py) stand for the normal (px, py, 1). */
export class PlaneService extends fitService((points: XYZ) => {
  const units = XYZDataCalc.toNorm(points);
  const [x, y, z] = units;
  return withRootMode('plane', {
    start: [0, 0],
    residuals: ([px, py]) => XYZDataCalc.distanceToPlane(points, [px, py, 1]),
    jacobian([px, py]) {
      const length = XYZCalc.magnitude([px, py, 1]);
      // Minus the quotient rule on (x·px + y·py + z) / length; the first term arises because the
      // length itself depends on px and py.
      return [px, py].map((component, axis) =>
        units[axis].map(
          (unit, i) => ((component / length) * (x[i] * px + y[i] * py + z[i]) - unit * length) / length ** 2,
        ),
      );
    },
  });
}) {}
