import type { CoordinateDto, Vector3 } from '#common/records/geometry';
import type { Random } from '../demo/random';
import { SECOND } from '../demo/time';

const DEGREE = Math.PI / 180;
const METRES_PER_DEGREE = 6_371_000 * DEGREE;
const FIELD_STRENGTH = 0.47;
const FIELD_DIP = 65 * DEGREE;
/** In g, like the bounce of a slow walk. */
const FIDGETING = 0.1;

/** Half a minute to a minute in which the animal keeps its attitude and its pace. */
export interface Pose {
  start: number;
  place: CoordinateDto;
  /** Radians, clockwise from north. */
  heading: number;
  /** Metres per second. */
  speed: number;
  /** The amplitude of the vertical acceleration in g. */
  bounce: number;
  /** As the sensor sees them: x forward, y up and z to the right. */
  up: Vector3;
  field: Vector3;
}

/** A vector given as north, up and east, seen by a sensor that is turned, then pitched, then rolled. */
function seenBySensor([north, up, east]: Vector3, heading: number, pitch: number, roll: number): Vector3 {
  const turn = (a: number, b: number, angle: number) => [
    a * Math.cos(angle) + b * Math.sin(angle),
    b * Math.cos(angle) - a * Math.sin(angle),
  ];
  const [ahead, right] = turn(north, east, heading);
  const [x, above] = turn(ahead, up, pitch);
  const [y, z] = turn(above, right, roll);
  return [x, y, z];
}

export function movedBy({ latitude, longitude }: CoordinateDto, east: number, north: number): CoordinateDto {
  return {
    latitude: latitude + north / METRES_PER_DEGREE,
    longitude: longitude + east / METRES_PER_DEGREE / Math.cos(latitude * DEGREE),
  };
}

export function placeAt({ start, place, heading, speed }: Pose, time: number): CoordinateDto {
  const distance = (speed * (time - start)) / SECOND;
  return movedBy(place, distance * Math.sin(heading), distance * Math.cos(heading));
}

/** Bouts of two or three poses: three in five walking, one resting, and one active on the spot in any orientation. */
export function planPoses(start: number, end: number, origin: CoordinateDto, random: Random): Pose[] {
  const field: Vector3 = [FIELD_STRENGTH * Math.cos(FIELD_DIP), -FIELD_STRENGTH * Math.sin(FIELD_DIP), 0];
  const poses: Pose[] = [];
  let [time, place] = [start, origin];
  while (time < end) {
    const chance = random.next();
    const isTumbling = chance >= 0.8;
    const speed = chance < 0.6 ? random.between(0.4, 1.6) : 0;
    const course = random.between(0, 360) * DEGREE;
    for (let left = random.whole(2, 3); left > 0; left--) {
      const angles: Vector3 = isTumbling
        ? [random.between(0, 360) * DEGREE, Math.asin(random.between(-1, 1)), random.between(0, 360) * DEGREE]
        : [course, random.between(-15, 15) * DEGREE, random.between(-6, 6) * DEGREE];
      const pose = {
        start: time,
        place,
        heading: angles[0],
        speed,
        bounce: isTumbling ? FIDGETING : speed / 4,
        up: seenBySensor([0, 1, 0], ...angles),
        field: seenBySensor(field, ...angles),
      };
      poses.push(pose);
      time += random.whole(30, 60) * SECOND;
      place = placeAt(pose, time);
    }
  }
  return poses;
}
