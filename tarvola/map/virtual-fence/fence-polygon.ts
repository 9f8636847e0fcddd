import type { LatLngLiteral } from 'leaflet';

/** One fence while it is being edited. */
export interface FencePolygon {
  name: string;
  /** True: the fence's area is the inside of its outline. False: everything outside it. */
  isPointInside: boolean;
  /** A point of the fence's area, by which the fence is also known. */
  insidePoint: LatLngLiteral;
  /** The outline; the first point is not repeated at the end. */
  fencePoints: LatLngLiteral[];
}

export type FenceArea = Omit<FencePolygon, 'name'>;

/** The point of every outside-area fence, in the open South Pacific. */
export const outsidePoint: LatLngLiteral = { lat: -52.62889532163714, lng: -142.14056964483612 };

export function fenceKey({ lat, lng }: LatLngLiteral): string {
  return `${lat}|${lng}`;
}

/** The names do not count: no device keeps them. */
export function isSameFenceList(first: readonly FencePolygon[], second: readonly FencePolygon[]): boolean {
  const describe = (fences: readonly FencePolygon[]) =>
    JSON.stringify(
      fences.map((fence) => [fence.isPointInside, [fence.insidePoint, ...fence.fencePoints].map(fenceKey)]),
    );
  return describe(first) === describe(second);
}

/** Plain copies of the points; a repeated one is kept at its first place only. */
export function distinctPoints(points: readonly LatLngLiteral[]): LatLngLiteral[] {
  return [...new Map(points.map(({ lat, lng }) => [fenceKey({ lat, lng }), { lat, lng }])).values()];
}
