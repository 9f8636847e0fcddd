/*
 * Works out where the other collars were at a hovered time and writes the tooltip for it. The path
 * layers call the search first and pass its result to both the markers and the tooltip, so the two
 * show the same points.
 */
import { nearestLongitude } from '#web/map/library/items/date-line';
import { escapeHtml } from '#web/shared/format/escape-html';
import { timeText } from '../../time/time-span';
import type { CollarTrack } from '../geometry/collar-track';
import { type DrPathSegment, type PathPoint, pointAtTime } from '../geometry/path-line';
import { distanceText, metresBetween } from './map-look';

export interface CollarPoint {
  track: CollarTrack;
  point: PathPoint;
}

export function findOtherCollarPointsAtTime(tracks: readonly CollarTrack[], { track, point }: CollarPoint) {
  return tracks.flatMap((other): CollarPoint[] => {
    // The hovered track is left out by identity, so it must be an object from the same list.
    // Tracks with no line over that time drop out below.
    const otherPoint = other === track ? undefined : pointAtTime(other.lines, point.time);
    return otherPoint ? [{ track: other, point: otherPoint }] : [];
  });
}

/** As HTML. */
export function pathTooltip(
  { track, point }: CollarPoint,
  { from, to }: DrPathSegment,
  others: readonly CollarPoint[],
): string {
  // Equal times would divide by zero, so the line that uses this is left out for them. Three
  // metres in two seconds give 1.50 m/s, shown as 5.4 km/h.
  const speed = metresBetween(from, to) / Math.abs((to.time - from.time) / 1000);
  // Only the label is escaped, as it can hold a collar's label; the value must already be HTML.
  const line = (label: string, value: string) => `<b>${escapeHtml(label)}</b> ${value}`;
  return [
    `<b>${escapeHtml(track.collarLabel)}</b>`,
    line('Time:', `${timeText(point.time)} UTC`),
    line('Lat:', point.latitude.toFixed(6)),
    line('Lng:', nearestLongitude(point.longitude).toFixed(6)),
    ...(from.time === to.time
      ? []
      : [line('Est. Speed:', `${(speed * 3.6).toFixed(1)} km/h (${speed.toFixed(2)} m/s)`)]),
    ...others.map((other) =>
      line(`Dist. to ${other.track.collarLabel}:`, distanceText(metresBetween(point, other.point))),
    ),
    '<i>Click to play</i>',
  ].join('<br>');
}
