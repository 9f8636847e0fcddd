import type { Travel } from '../pointer-drag/pointer-drag.directive';

export interface Size {
  width: number;
  height: number;
}

const minResizeWidthPx = 320;
const minResizeHeightPx = 160;

/** A centred dialog grows on both sides, so its edge stays under the pointer when it grows by twice the travel. */
export function resizedPaneSize(start: Size, travel: Travel): Size {
  return { width: start.width + 2 * Math.round(travel.x), height: start.height + 2 * Math.round(travel.y) };
}

export function isWithinResizeBounds({ width, height }: Size, viewport: Size): boolean {
  return (
    width >= minResizeWidthPx && height >= minResizeHeightPx && width <= viewport.width && height <= viewport.height
  );
}
