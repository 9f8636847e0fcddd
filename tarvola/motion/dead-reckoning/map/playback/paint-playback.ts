/*
 * Draws one frame of a playback onto a 2D canvas: first the fading trails, then the dashed
 * distance lines, then the heads, so that later layers cover earlier ones. Time enters through the
 * playhead, from which the trail pieces and head positions are worked out afresh, and nothing is
 * remembered between frames. Points stay geographic until the projection passed in turns them into
 * canvas units. The three paint helpers save and restore the context, so widths, dashes, opacity
 * and transforms do not leak from one into the next.
 */
import type { CollarTrack } from '../../geometry/collar-track';
import type { PathPoint } from '../../geometry/path-line';
import { speedClassOf, speedPalette } from '../../geometry/speed-classes';
import { distanceText, haloWidth, metresBetween, plainPathColor } from '../map-look';
import { type Head, headAt, trailAt, type TrailPiece } from './trail';

export interface PlaybackScene {
  tracks: readonly CollarTrack[];
  playhead: number;
  showsPath: boolean;
  /** Absent while the trail is not coloured by speed. */
  speedThresholds?: readonly number[];
}

type Context = CanvasRenderingContext2D;
type Projection = (point: PathPoint) => { x: number; y: number };

interface Stroke {
  width: number;
  dashes?: number[];
  opacity?: number;
  colorOf: (piece: TrailPiece) => string;
}

/**
 * Offsets along and across the direction of travel. The tip lies on the positive x axis, so
 * without rotation the arrow points right.
 */
const arrowOutline = [
  [11, 0],
  [-8, -7],
  [-4, 0],
  [-8, 7],
];

export function paintPlayback(context: Context, project: Projection, scene: PlaybackScene): void {
  const { tracks, playhead, showsPath, speedThresholds } = scene;
  const hasHalos = tracks.some(({ isCompare }) => isCompare);
  for (const track of showsPath ? tracks : []) {
    const trail = trailAt(track.segments, playhead);
    // One compared track is enough to give every track a halo, the reference included. The halo
    // has to come before the track's own stroke, which lies on top of it.
    if (hasHalos)
      paintTrail(context, project, trail, { width: haloWidth, opacity: 0.85, colorOf: () => track.collarColor });
    const stroke: Stroke = speedThresholds
      ? { width: 3.8, colorOf: ({ speed }) => speedPalette[speedClassOf(speed, speedThresholds)] }
      : { width: 2, dashes: [2, 5], colorOf: () => plainPathColor(track) };
    paintTrail(context, project, trail, stroke);
  }

  const heads = tracks.flatMap((track) => {
    const head = headAt(track.segments, playhead);
    return head ? [{ ...head, track }] : [];
  });
  // Distances start at the first head that is not a comparison. If that track has no data at the
  // playhead, the first remaining head takes over; without heads the loop below does not run.
  const reference = heads.find(({ track }) => !track.isCompare) ?? heads[0];
  for (const head of heads) {
    if (head !== reference) paintDistance(context, project, reference.point, head.point);
  }
  for (const head of heads) paintHead(context, project, head, head.track.collarColor);
}

function paintTrail(context: Context, project: Projection, trail: readonly TrailPiece[], stroke: Stroke): void {
  context.save();
  context.lineWidth = stroke.width;
  context.setLineDash(stroke.dashes ?? []);
  context.beginPath();
  trail.forEach((piece, index) => {
    const previous = index > 0 ? trail[index - 1] : undefined;
    // For the first piece previous is undefined, so the opacities differ and colorOf is not called
    // without a piece.
    const isSameBatch = previous?.opacity === piece.opacity && stroke.colorOf(previous) === stroke.colorOf(piece);
    if (!isSameBatch) {
      // Canvas applies one style to a whole path when it is stroked, so the batch so far has to be
      // drawn before colour or opacity change. On the first piece the path is empty and nothing
      // appears.
      context.stroke();
      context.beginPath();
      context.strokeStyle = stroke.colorOf(piece);
      context.globalAlpha = piece.opacity * (stroke.opacity ?? 1);
    }
    const [from, to] = [project(piece.from), project(piece.to)];
    const pen = isSameBatch && project(previous.to);
    // Lifting the pen just for gaps above half a unit keeps joined pieces in one subpath, so the
    // dash pattern runs on instead of starting again at each piece.
    if (!pen || Math.hypot(from.x - pen.x, from.y - pen.y) > 0.5) context.moveTo(from.x, from.y);
    context.lineTo(to.x, to.y);
  });
  context.stroke();
  context.restore();
}

function paintDistance(context: Context, project: Projection, first: PathPoint, second: PathPoint): void {
  const [from, to] = [project(first), project(second)];
  context.save();
  context.strokeStyle = 'rgba(255, 255, 255, 0.9)';
  context.lineWidth = 2;
  context.setLineDash([4, 4]);
  context.beginPath();
  context.moveTo(from.x, from.y);
  context.lineTo(to.x, to.y);
  context.stroke();

  const text = distanceText(metresBetween(first, second));
  context.translate((from.x + to.x) / 2, (from.y + to.y) / 2);
  context.font = '600 10px Roboto, sans-serif';
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  // The font has to be set before measuring. The extra 10 leaves 5 on each side: a text 30 wide
  // gets a box from -20 to 20 around the midpoint.
  const width = context.measureText(text).width + 10;
  context.fillStyle = 'rgba(15, 23, 42, 0.85)';
  context.beginPath();
  context.roundRect(-width / 2, -9, width, 18, 4);
  context.fill();
  context.fillStyle = '#fff';
  context.fillText(text, 0, 0);
  context.restore();
}

function paintHead(context: Context, project: Projection, { point, isMoving, course }: Head, color: string): void {
  const disc = (radius: number) => {
    context.beginPath();
    context.arc(0, 0, radius, 0, 2 * Math.PI);
    context.fill();
  };
  const { x, y } = project(point);
  context.save();
  context.translate(x, y);
  context.fillStyle = color;
  context.strokeStyle = '#fff';
  context.globalAlpha = 0.25;
  disc(13);
  context.globalAlpha = 1;

  if (isMoving) {
    if (course) {
      const [from, to] = [project(course.from), project(course.to)];
      // Both ends are projected first, so the angle is measured on the canvas, where y grows
      // downwards: a course straight up gives atan2(-10, 0), a quarter turn to the left. Without a
      // course the arrow keeps pointing right.
      context.rotate(Math.atan2(to.y - from.y, to.x - from.x));
    }
    context.beginPath();
    // On an empty path the first lineTo merely sets the starting point, so no moveTo is needed.
    for (const [along, across] of arrowOutline) context.lineTo(along, across);
    context.closePath();
    context.fill();
    context.lineWidth = 2.2;
    context.stroke();
  } else {
    disc(6.5);
    context.lineWidth = 2.5;
    // The disc's arc is still the current path after its fill, so this outlines it.
    context.stroke();
    context.fillStyle = '#fff';
    disc(2.2);
  }
  context.restore();
}
