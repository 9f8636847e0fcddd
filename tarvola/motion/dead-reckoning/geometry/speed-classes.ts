import type { DrPathSegment, PathPoint } from './path-line';

/** The slowest class first. */
export const speedPalette = [
  '#2b83ba',
  '#45a2b8',
  '#68bfb7',
  '#90d7aa',
  '#baeb9d',
  '#e4f998',
  '#fff08c',
  '#fec965',
  '#fd9d43',
  '#f1632f',
  '#d32724',
  '#9e0142',
];

/** Metres per second below which an animal counts as standing. */
export const minimumMovingSpeed = 0.14;

/** The lower bound of each class: one for standing, then quantiles of the moving speeds that narrow towards the fastest. */
export function calculateSpeedThresholds(segments: readonly Pick<DrPathSegment, 'speed'>[]): number[] {
  const speeds = Float64Array.from(segments, ({ speed }) => speed)
    .filter((speed) => speed >= minimumMovingSpeed)
    .sort();
  const movingClasses = speedPalette.length - 1;
  const quantile = (index: number) => {
    if (index === 0 || speeds.length === 0) return minimumMovingSpeed;
    const position = (speeds.length - 1) * (1 - (1 - index / movingClasses) ** 2.5);
    const below = speeds[Math.floor(position)];
    return below + (position % 1) * (speeds[Math.ceil(position)] - below);
  };
  return [0, ...Array.from({ length: movingClasses }, (_, index) => quantile(index))];
}

export function speedClassOf(speed: number, thresholds: readonly number[]): number {
  return Math.max(
    0,
    thresholds.findLastIndex((bound) => bound <= speed),
  );
}

/** The lines of each class that occurs, slowest first. Segments of a class that follow one another make one line. */
export function buildSpeedLines(segments: readonly DrPathSegment[], thresholds: readonly number[]) {
  const classes = speedPalette.map((color): { color: string; lines: PathPoint[][] } => ({ color, lines: [] }));
  for (const { from, to, speed } of segments) {
    const { lines } = classes[speedClassOf(speed, thresholds)];
    const end = lines.at(-1)?.at(-1);
    if (end?.latitude === from.latitude && end.longitude === from.longitude) lines[lines.length - 1].push(to);
    else lines.push([from, to]);
  }
  return classes.filter(({ lines }) => lines.length > 0);
}
