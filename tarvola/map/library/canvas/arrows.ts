/*
 * Works out where direction arrows stand on a track and adds them to a canvas path. A caller gets
 * the spacing from `arrowSpacing` once for all tracks, passes it to `arrowsOf` for each, and hands
 * the arrows to `traceArrow`, then strokes the path itself. Positions are scaled to pixels on the
 * way, and directions are rounded to 16 steps so that sines and cosines come from a table.
 */
import type { RenderedMapItem } from '../items/rendered-map-item';
import { isBesideView, type View } from './scene';

export const ARROW_HEAD_BACK = -6;
export const ARROW_HEAD_HALF_WIDTH = 4;
export const ARROW_DIRECTIONS = 16;
export const ARROW_DIRECTION_STEP = (2 * Math.PI) / ARROW_DIRECTIONS;

export interface Arrow {
  x: number;
  y: number;
  /** In steps of `ARROW_DIRECTION_STEP`, clockwise from east. */
  direction: number;
}

const denseZoom = 15;
const mostPointsWhenZoomedIn = 30_000;

const directions = Array.from({ length: ARROW_DIRECTIONS }, (_, index) => ({
  cosine: Math.cos(index * ARROW_DIRECTION_STEP),
  sine: Math.sin(index * ARROW_DIRECTION_STEP),
}));

/** Pixels between the arrows of a track, given the points of all tracks together. */
export function arrowSpacing(zoom: number, pointCount: number): number {
  const spacing = zoom > 16 ? 300 : zoom > 12 ? 500 : zoom > 8 ? 700 : 800;
  // The number of points counts only above zoom 15: 1200 points give 500 pixels at zoom 15, but
  // 300 × 10 = 3000 at zoom 17.
  if (zoom <= denseZoom) return spacing;
  return spacing * (pointCount > 1000 ? 10 : pointCount > 500 ? 2 : 1);
}

/**
 * `atan2` yields steps from -8 to 8; adding 16 before the remainder brings them to 0 to 15, valid
 * indexes of `directions`. Step -1 becomes 15.
 */
export function arrowDirection(deltaX: number, deltaY: number): number {
  return (Math.round(Math.atan2(deltaY, deltaX) / ARROW_DIRECTION_STEP) + ARROW_DIRECTIONS) % ARROW_DIRECTIONS;
}

/** The arrows of a track that may be in view. A track shorter than the spacing gets one at its middle. */
export function arrowsOf(track: RenderedMapItem, view: View, spacing: number): Arrow[] {
  if (track.x.length > mostPointsWhenZoomedIn && view.zoom > denseZoom) return [];
  const { arrows, length } = placeArrows(track, view, spacing, spacing);
  if (length >= spacing || length === 0 || view.zoom >= 20) return arrows;
  // As the track is shorter than the spacing, the next place after the middle lies beyond its end,
  // so this gives one arrow at most.
  return placeArrows(track, view, length / 2, spacing).arrows;
}

function placeArrows({ x, y }: RenderedMapItem, view: View, first: number, spacing: number) {
  const { scale, left, top } = view;
  const arrows: Arrow[] = [];
  let length = 0;
  let next = first;
  for (let index = 1; index < x.length; index++) {
    const deltaX = (x[index] - x[index - 1]) * scale;
    const deltaY = (y[index] - y[index - 1]) * scale;
    const segment = Math.sqrt(deltaX * deltaX + deltaY * deltaY);
    length += segment;
    // Length is carried across corners. With points at 100, 200 and 300 and a spacing of 130, the
    // second segment ends at length 200, so the tip lies 0.7 of a segment back, at 230. A segment
    // of no length never gets here, which avoids a division by zero.
    for (; next <= length; next += spacing) {
      const back = (length - next) / segment;
      const tipX = x[index] * scale - left - deltaX * back;
      const tipY = y[index] * scale - top - deltaY * back;
      // Places out of view are still counted, so arrows keep their places on the track when the
      // map is moved.
      if (isBesideView(view, tipX, tipY, tipX, tipY)) continue;
      arrows.push({ x: tipX, y: tipY, direction: arrowDirection(deltaX, deltaY) });
    }
  }
  return { arrows, length };
}

/** Adds an open chevron to the current path. */
export function traceArrow(context: CanvasRenderingContext2D, { x, y, direction }: Arrow): void {
  // For direction 0 with its tip at 0, 0 the line runs from -6, -4 through the tip to -6, 4.
  const { cosine, sine } = directions[direction];
  const backX = x + ARROW_HEAD_BACK * cosine;
  const backY = y + ARROW_HEAD_BACK * sine;
  context.moveTo(backX + ARROW_HEAD_HALF_WIDTH * sine, backY - ARROW_HEAD_HALF_WIDTH * cosine);
  context.lineTo(x, y);
  context.lineTo(backX - ARROW_HEAD_HALF_WIDTH * sine, backY + ARROW_HEAD_HALF_WIDTH * cosine);
}
