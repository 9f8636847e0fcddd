/*
 * Strokes the tracks of a scene as lines on a 2D context, then passes over the same tracks again
 * for arrows if these are switched on. The second pass starts only after every line is drawn, so
 * no line can cover an arrow. Projected coordinates become whole screen pixels while a track is
 * being stroked.
 */
import type { RenderedMapItem } from '../items/rendered-map-item';
import { arrowSpacing, arrowsOf, traceArrow } from './arrows';
import { isBesideView, type Scene, type View } from './scene';

/** The cost of stroking grows faster than the path, so long tracks go in pieces. */
const segmentsPerStroke = 256;

/** The lines, the selected one last, and the arrows over them all. */
export function paintTracks(context: CanvasRenderingContext2D, scene: Scene): void {
  const isSelected = (item: RenderedMapItem) => item.source.id === scene.selectedTrackId;
  // The filter returns a new array, so sorting it leaves the order of the scene's items alone.
  const tracks = scene.items
    .filter((item) => item.hasTrack)
    .sort((first, second) => Number(isSelected(first)) - Number(isSelected(second)));

  context.lineJoin = 'bevel';
  for (const track of tracks) {
    context.strokeStyle = track.color;
    context.lineWidth = isSelected(track) ? 2.5 : 1;
    strokeTrack(context, track, scene.view);
  }
  if (!scene.toggles.tracksArrows) return;

  // The copies of a track share its positions.
  const pointCount = new Set(tracks.map(({ positions }) => positions))
    .values()
    .reduce((count, { length }) => count + length, 0);
  const spacing = arrowSpacing(scene.view.zoom, pointCount);
  context.lineJoin = 'miter';
  context.lineWidth = 2;
  for (const track of tracks) {
    context.strokeStyle = track.color;
    context.beginPath();
    for (const arrow of arrowsOf(track, scene.view, spacing)) traceArrow(context, arrow);
    context.stroke();
  }
}

function strokeTrack(context: CanvasRenderingContext2D, { x, y }: RenderedMapItem, view: View): void {
  const { scale, left, top } = view;
  let fromX = Math.round(x[0] * scale - left);
  let fromY = Math.round(y[0] * scale - top);
  let isPenDown = false;
  let segments = 0;
  context.beginPath();
  for (let index = 1; index < x.length; index++) {
    const toX = Math.round(x[index] * scale - left);
    const toY = Math.round(y[index] * scale - top);
    // Points that round to the same pixel would only add segments without length.
    if (toX === fromX && toY === fromY) continue;
    if (isBesideView(view, fromX, fromY, toX, toY)) {
      // The next visible segment then begins with its own moveTo, so no line bridges the part that
      // was left out.
      isPenDown = false;
    } else {
      if (!isPenDown) context.moveTo(fromX, fromY);
      context.lineTo(toX, toY);
      // After 256 drawn segments this turns false: the path is stroked, and the next segment
      // reopens a new one at the point where this one ended.
      isPenDown = ++segments % segmentsPerStroke !== 0;
      if (!isPenDown) {
        context.stroke();
        context.beginPath();
      }
    }
    fromX = toX;
    fromY = toY;
  }
  context.stroke();
}
