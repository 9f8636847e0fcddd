import * as L from 'leaflet';

/** Pixels from a map's top left corner. */
export type Area = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom'>;

export const sizeOf = ({ left, top, right, bottom }: Area) => L.point(right - left, bottom - top);

export function grow({ left, top, right, bottom }: Area, pixels: number): Area {
  return { left: left - pixels, top: top - pixels, right: right + pixels, bottom: bottom + pixels };
}

/** The largest parts of the area that the cover leaves free. They overlap each other. */
function beside(area: Area, cover: Area): Area[] {
  const { left, top, right, bottom } = area;
  if (cover.right <= left || cover.left >= right || cover.bottom <= top || cover.top >= bottom) return [area];
  return [
    { ...area, right: cover.left },
    { ...area, left: cover.right },
    { ...area, bottom: cover.top },
    { ...area, top: cover.bottom },
  ].filter((part) => part.left < part.right && part.top < part.bottom);
}

/** Largest first. */
export function freeParts(area: Area, covers: readonly Area[]): Area[] {
  const extentOf = (part: Area) => sizeOf(part).x * sizeOf(part).y;
  return covers
    .reduce((parts, cover) => parts.flatMap((part) => beside(part, cover)), [area])
    .sort((first, second) => extentOf(second) - extentOf(first));
}

/** The shortest way on which the area comes to lie inside one of the parts. It stays where none can hold it. */
export function wayInto(parts: readonly Area[], area: Area): L.Point {
  const ways = parts
    .filter((part) => sizeOf(part).contains(sizeOf(area)))
    .map((part) =>
      L.point(
        Math.max(part.left - area.left, 0) + Math.min(part.right - area.right, 0),
        Math.max(part.top - area.top, 0) + Math.min(part.bottom - area.bottom, 0),
      ),
    );
  const lengthOf = ({ x, y }: L.Point) => Math.hypot(x, y);
  return ways.toSorted((first, second) => lengthOf(first) - lengthOf(second))[0] ?? L.point(0, 0);
}
