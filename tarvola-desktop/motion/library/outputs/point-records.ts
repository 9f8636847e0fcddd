import type { PathCoordinate } from '../paths/dr-data';

type Field = (point: PathCoordinate) => number | undefined;

/** The time counts from 1970 here, since these records leave the library. */
export const plainFields: Field[] = [
  ({ latitude }) => latitude,
  ({ longitude }) => longitude,
  ({ date }) => Date.parse(date),
];

export const fieldsWithStats: Field[] = [
  ...plainFields,
  ({ stats }) => stats?.distance,
  ({ stats }) => stats?.speed,
  ({ stats }) => stats?.roll?.average,
  ({ stats }) => stats?.pitch?.average,
  ({ stats }) => stats?.vedba?.average,
  ({ stats }) => stats?.heading?.average,
  ({ stats }) => stats?.roll?.delta,
  ({ stats }) => stats?.pitch?.delta,
];

/** One little-endian 64-bit float for each field of each point; 0 for what a point lacks. */
export function packPoints(points: PathCoordinate[], fields: Field[]): Uint8Array {
  const view = new DataView(new ArrayBuffer(points.length * fields.length * Float64Array.BYTES_PER_ELEMENT));
  let at = 0;
  for (const point of points) {
    for (const field of fields) {
      view.setFloat64(at, field(point) ?? 0, true);
      at += Float64Array.BYTES_PER_ELEMENT;
    }
  }
  return new Uint8Array(view.buffer);
}
