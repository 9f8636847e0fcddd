/*
 * Builds the chart options for live motion samples: a graph over time, the direction of a single
 * sample in a cube, and a 3D cloud of samples with an optional sphere. Colours, axes and tooltips
 * come from the MotionGraphService passed in. The functions keep no state, so each call describes
 * the whole chart for the samples given.
 */
import type { LiveMotionSample } from '#common/records/devices/device-data';
import type { MotionDataType } from '#common/records/enumerations/motion';
import type { Vector3 } from '#common/records/geometry';
import type { ChartOptions } from '#web/motion/charts/chart/chart.component';
import {
  axisLetters,
  type MotionGraphService,
  type Sphere,
  type TimePoint,
} from '#web/motion/charts/motion-graph.service';

const leastGraphSamples = 5;
const attitudeCubeSize = 1.5;

/** Each bound moves outwards by a quarter of its value. */
export function valueAxisBounds(min = -1.6, max = 1.6): { min: number; max: number } {
  // The factor depends on the sign, because a positive minimum has to shrink to move outwards: 0.5
  // becomes 0.375 and is floored to 0.3, while -1 becomes -1.25 and then -1.3. The defaults give
  // -2 to 2.
  return {
    min: Math.floor(min * (min > 0 ? 0.75 : 1.25) * 10) / 10,
    max: Math.ceil(max * (max < 0 ? 0.75 : 1.25) * 10) / 10,
  };
}

export function graphOptions(
  graph: MotionGraphService,
  samples: readonly LiveMotionSample[],
  dataType: MotionDataType,
  bounds: { min: number; max: number },
): ChartOptions {
  // With fewer than five samples the graph stays empty and hides its time labels, but keeps its
  // axes and series.
  const shown = samples.length >= leastGraphSamples ? samples : [];
  // The first and last sample set the time range, so the samples must be in time order.
  const xAxis = graph.xAxis(shown.at(0)?.time, shown.at(-1)?.time);
  return {
    animation: false,
    useUTC: true,
    legend: { top: 10 },
    tooltip: graph.tooltip(),
    grid: { top: 60, bottom: 40, left: 10, right: 10, outerBoundsMode: 'same', outerBoundsContain: 'axisLabel' },
    xAxis: { ...xAxis, axisLabel: { ...xAxis.axisLabel, show: shown.length > 0 } },
    yAxis: { type: 'value', ...bounds },
    series: axisLetters.map((axis, index) => {
      // The position in axisLetters picks the component of xyz, so both must have the same order.
      const points = shown.map(({ time, xyz }): TimePoint => [time, xyz[index]]);
      // A fixed id lets the chart match each series with its predecessor on an update.
      return { ...graph.serie(points, dataType, axis), id: axis };
    }),
  };
}

/** The direction of one sample, with its shadows on three walls of a cube. */
export function attitudeOptions(
  graph: MotionGraphService,
  dataType: MotionDataType,
  point: Vector3 = [0, 0, 0],
): ChartOptions {
  const [x, y, z] = point;
  const origin = [0, 0, 0];
  const color = graph.color(dataType, 'x');
  const series = (id: string, data: number[][]) => ({ id, name: id, data, silent: true, animation: false });
  const dots = (id: string, data: number[][], itemStyle: object) => ({
    ...series(id, data),
    type: 'scatter3D',
    symbolSize: 8,
    itemStyle,
  });
  // Each shadow keeps two coordinates and puts the third on a wall: [0.5, 0.2, 1] gives [0.5, 0.2,
  // -1.5], [0.5, 1.5, 1] and [-1.5, 0.2, 1].
  const shadows = [
    [x, y, -attitudeCubeSize],
    [x, attitudeCubeSize, z],
    [-attitudeCubeSize, y, z],
  ];
  return {
    animation: false,
    grid3D: { ...graph.grid3D(), axisPointer: { show: false } },
    ...graph.axes3D(-attitudeCubeSize, attitudeCubeSize),
    series: [
      { ...series('vector', [origin, point]), type: 'line3D', lineStyle: { width: 4, color } },
      dots('origin', [origin], { color: '#000', opacity: 1 }),
      dots('projections', shadows, { color: '#000', opacity: 0.5 }),
      dots('point', [point], { color, opacity: 1 }),
    ],
  };
}

export function scatterOptions(
  graph: MotionGraphService,
  samples: readonly LiveMotionSample[],
  dataType: MotionDataType,
  sphere: Sphere | undefined,
): ChartOptions {
  // Without samples the stand-by values give axes from -1 to 1; reduce has no start value and
  // would throw on an empty array.
  const components = samples.length > 0 ? samples.flatMap(({ xyz }) => xyz) : [-1, 1];
  // Reducing works for long recordings too, where spreading all components into Math.min could
  // exceed the argument limit.
  const smallest = components.reduce((first, second) => Math.min(first, second));
  const largest = components.reduce((first, second) => Math.max(first, second));
  const { low, high } = sphere ? graph.sphereBounds(sphere, smallest, largest) : { low: smallest, high: largest };
  // The time follows the three coordinates as a fourth value of each point.
  const cloud = {
    id: 'samples',
    type: 'scatter3D',
    data: samples.map(({ xyz, time }) => [...xyz, time]),
    symbolSize: 6,
    itemStyle: { color: graph.color(dataType, 'x'), opacity: 0.9 },
    emphasis: { label: { show: false } },
  };
  // All three axes share one range, rounded outwards to hundredths: -0.987 to 1.234 becomes -0.99
  // to 1.24.
  return {
    animation: false,
    tooltip: graph.tooltip3D(),
    grid3D: graph.grid3D(),
    ...graph.axes3D(Math.floor(low * 100) / 100, Math.ceil(high * 100) / 100),
    series: sphere ? [cloud, graph.sphereSerie(sphere)] : [cloud],
  };
}
