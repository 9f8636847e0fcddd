/*
 * Builds the chart options for a set of point clouds: it flattens pieces into points, finds one
 * value range that holds all points and spheres, and adds a series for each cloud and each sphere.
 */
import type { DataPiece } from '../../data/data-piece';
import type { ChartOptions } from '../chart/chart.component';
import type { MotionGraphService, Sphere } from '../motion-graph.service';

/**
 * Time rides along with each point but takes no part in the axis range.
 */
export type ScatterPoint = [x: number, y: number, z: number, time: number];

export interface Cloud {
  id: string;
  color?: string;
  points: ScatterPoint[];
  sphere?: Sphere;
}

export function scatterPoints(pieces: readonly DataPiece[]): ScatterPoint[] {
  return pieces.flatMap(({ data: { xyz, time } }) =>
    Array.from(time, (instant, index): ScatterPoint => [xyz[0][index], xyz[1][index], xyz[2][index], instant]),
  );
}

export function scatterOptions(clouds: readonly Cloud[], graph: MotionGraphService): ChartOptions {
  // The range starts at ±1.1 and can only widen, so an empty chart has usable axes too.
  let low = -1.1;
  let high = 1.1;
  for (const { points, sphere } of clouds) {
    for (const [x, y, z] of points) {
      low = Math.min(low, x, y, z);
      high = Math.max(high, x, y, z);
    }
    if (sphere) ({ low, high } = graph.sphereBounds(sphere, low, high));
  }
  // 1.1 × 100 is a hair above 110, which must not round up.
  const hundredths = (value: number) => Number((value * 100).toFixed(6));

  // Both ends round outwards to hundredths: -1.234 becomes -1.24 and 1.234 becomes 1.24, so no
  // point falls outside.
  return {
    animation: false,
    tooltip: graph.tooltip3D(),
    grid3D: graph.grid3D(),
    ...graph.axes3D(Math.floor(hundredths(low)) / 100, Math.ceil(hundredths(high)) / 100),
    series: [
      ...clouds.map(({ id, color, points }) => ({
        type: 'scatter3D',
        name: id,
        data: points,
        symbolSize: 4,
        animation: false,
        itemStyle: { color, opacity: 0.9 },
        emphasis: { label: { show: false } },
      })),
      ...clouds.flatMap(({ sphere, color }) => (sphere ? [graph.sphereSerie(sphere, color)] : [])),
    ],
  };
}
