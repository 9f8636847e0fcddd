/*
 * Derives offsets, radii, the field's angle and the mounting planes from samples. Gravity and the
 * earth's field each have a nearly constant strength, so readings in many poses lie on a sphere
 * whose centre is the sensor's error. Samples are first filtered by activity, with `vedba` matched
 * to them index by index, and then fitted from a starting sphere. `magAngle` and `tiltPlane` need
 * samples to which the offsets have already been added.
 */
import type { Vector3 } from '#common/records/geometry';
import { BasicCalc } from '../calc/basic.calc';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import { XYZCalc } from '../calc/xyz.calc';
import type { Planes, SensorOffsets } from '../calibration/calibration-result';
import { CalibrationState } from '../calibration/calibration-state';
import { SampleConfig } from '../config/sample.config';
import { PlaneService } from '../fits/plane.service';
import { SphereFixService, SphereFreeService } from '../fits/radial-fits';
import { ArrayUtil } from '../foundation/array.util';
import type { XYZ } from '../foundation/types';
import type { SampleWindow } from '../surveys/sample-import.service';
import { cutMagPoints, magScale } from './mag-scale';
import { filter, withoutDuplicates } from './point-filter';

/**
 * `offset` is the centre with its sign turned: adding it to the readings moves the centre to zero.
 */
export interface Sphere {
  offset: Vector3;
  radius: number;
}

/**
 * `min` and `max` bound the radius, and take effect only with `doLimit` and a radius that is not
 * fixed.
 */
interface SphereOptions {
  isFixed?: boolean;
  doCut?: boolean;
  doLimit?: boolean;
  min?: number;
  max?: number;
}

export type AccFit = Pick<SensorOffsets, 'accOffset' | 'accRadius'>;
export type MagFit = Pick<SensorOffsets, 'magOffset' | 'magRadius' | 'magScale'>;

/**
 * Readings that average [0.1, 0, 0.08] give [-0.1, 0, -0.08].
 */
export const initialOffset = (samples: XYZ): Vector3 => XYZCalc.invert(XYZDataCalc.average(samples));

/** Improves a sphere's offset and, unless it is fixed, its radius. */
export function sphere(samples: XYZ, start: Sphere, { isFixed, doCut, doLimit, min, max }: SphereOptions = {}): Sphere {
  // The points are moved by the starting offset before the fit, so the fit finds just the
  // remaining correction: a start of -0.1 and a result of 0.02 make -0.08. The cut, too, sees
  // points that are already roughly centred.
  const shifted = XYZDataCalc.toAdd(samples, start.offset);
  const points = doCut ? cutMagPoints(shifted) : shifted;
  const { parameter } = isFixed
    ? SphereFixService.do(points, start.radius)
    : SphereFreeService.do(points, start.radius, doLimit ? min : undefined, doLimit ? max : undefined);
  // If the fit answers no fourth value, the radius stays at its start.
  const [x, y, z, radius = start.radius] = parameter;
  return { offset: XYZCalc.add(start.offset, [x, y, z]), radius };
}

export function fitAcc(staticAcc: XYZ, vedba: Float32Array, isRadiusFixed = false): AccFit {
  const { manual, minVedba, reduceDuplicates, levenbergMarquardt } = SampleConfig;
  const { initial, doFix, ...limits } = levenbergMarquardt.radius.acc;
  // The manual offset is copied, so a change to the result cannot reach the settings.
  if (manual.acc.enabled) return { accOffset: [...manual.acc.offset], accRadius: initial };
  const points = withoutDuplicates(filter(staticAcc, vedba, minVedba.acc), reduceDuplicates.acc);
  // A head that is mostly held level shows no more than a cap of the sphere. From the middle of the cap the fit may end
  // at the sphere's mirror image; from here it does not, because true offsets are small.
  const start: Sphere = { offset: [0, 0, 0], radius: initial };
  const { offset, radius } = sphere(points, start, { ...limits, isFixed: isRadiusFixed || doFix });
  return { accOffset: offset, accRadius: radius };
}

/** The earth's field grows from the equator to the poles. */
function expectedMagRadius(): number {
  const { start, end, doEstimate } = SampleConfig.levenbergMarquardt.radius.mag;
  // Latitude 45 gives 45 / 90 = 0.5, the same middle value as without an estimate, and south
  // counts like north. A first position is needed only for the estimate.
  return BasicCalc.interpolate(start, end, doEstimate ? Math.abs(CalibrationState.positions[0].latitude) / 90 : 0.5);
}

function magData({ startMag, endMag, vedba }: SampleWindow): XYZ {
  // Each list is filtered by itself, so a missing start reading does not drop the end reading of
  // the same sample. Once joined, the points no longer line up with `vedba`.
  const active = [startMag, endMag].map((samples) => filter(samples, vedba, SampleConfig.minVedba.mag));
  return withoutDuplicates(XYZDataCalc.fuse(...active), SampleConfig.reduceDuplicates.mag);
}

export function fitMag(window: SampleWindow): MagFit {
  const { manual, mag, levenbergMarquardt } = SampleConfig;
  const { doStartFix, doFix, ...limits } = levenbergMarquardt.radius.mag;
  const radius = expectedMagRadius();
  if (manual.mag.enabled) return { magOffset: [...manual.mag.offset], magRadius: radius, magScale: 0 };
  const points = magData(window);
  // The first round uses all points, as a plain average is too rough a centre to cut by.
  // `doStartFix` holds the radius in this round alone.
  let fit = sphere(points, { offset: initialOffset(points), radius }, { ...limits, isFixed: doStartFix || doFix });
  // Each round starts from the last fit but cuts the full set of points anew, so cuts do not add
  // up.
  for (let loop = 0; loop < mag.extraLoops; loop++)
    fit = sphere(points, fit, { ...limits, isFixed: doFix, doCut: true });
  return { magOffset: fit.offset, magRadius: fit.radius, magScale: magScale(points, fit.offset, fit.radius) };
}

/** A copy of the window with the offsets added. */
export function withOffsets(window: SampleWindow, accOffset: Vector3, magOffset: Vector3): SampleWindow {
  return {
    ...window,
    staticAcc: XYZDataCalc.toAdd(window.staticAcc, accOffset),
    startMag: XYZDataCalc.toAdd(window.startMag, magOffset),
    endMag: XYZDataCalc.toAdd(window.endMag, magOffset),
  };
}

/** The median angle between the field and the down direction while the animal is calm. */
export function magAngle({ startMag, endMag, staticAcc, vedba }: SampleWindow): number {
  const { at } = XYZDataCalc;
  const calm = ArrayUtil.index(vedba.length).filter((i) => vedba[i] <= SampleConfig.mag.maxAngleVedba);
  // The start and end readings are summed to get the field's direction during the sample; halving
  // the sum would not change the angle.
  const angles = Float64Array.from(calm, (i) =>
    XYZCalc.angle(XYZCalc.add(at(startMag, i), at(endMag, i)), XYZCalc.invert(at(staticAcc, i))),
  );
  // Without a calm sample there is no angle, and NaN says so.
  return angles.length > 0 ? BasicCalc.median(angles) : NaN;
}

/** A moving animal nods more than it sways, so gravity sweeps out the pitch plane. */
export function tiltPlane(staticAcc: XYZ, vedba: Float32Array): Planes & { planeToDownAngle: number } {
  const points = filter(staticAcc, vedba, SampleConfig.minVedba.plane);
  const [x, y] = PlaneService.do(points).parameter;
  // The plane fit yields two numbers, and the normal's z is set to 1 before it is brought to unit
  // length.
  const fitted = XYZCalc.norm([x, y, 1]);
  const mean = XYZDataCalc.average(points);
  // Projecting the mean onto the plane makes it perpendicular to the normal, so the cross product
  // of the two, once normed, has length 1 as well.
  const downVector = XYZCalc.closestPointOnPlane(mean, fitted);
  const across = XYZCalc.cross(XYZCalc.norm(downVector), fitted);
  // The flip exchanges the roles of the two normals, for a sensor whose samples sweep out the
  // other plane.
  const [rollPlane, pitchPlane] = SampleConfig.doFlipTilt ? [fitted, across] : [across, fitted];
  // The angle tells how far the mean lies outside the fitted plane; it is 0 when the mean lies in
  // it.
  return { rollPlane, pitchPlane, downVector, planeToDownAngle: XYZCalc.angle(mean, downVector) };
}
