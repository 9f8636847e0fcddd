/*
 * Turns the loaded pieces of recordings into chart series. The pieces of a group are sorted by
 * time, converted to points and joined into one line per axis, with a null point after each piece
 * to break the line.
 */
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { type ChartData, type DataPiece, noTemperature, valueText } from '../../data/data-piece';
import {
  axisLetters,
  type LinePoint,
  type MotionGraphService,
  temperatureScale,
  type TimePoint,
} from '../motion-graph.service';

/** One line for each axis of each group, after the temperatures. A name says only what tells the groups apart. */
export function graphSeries(chartData: ChartData, graph: MotionGraphService) {
  const { isSingleCollar, isSingleType } = graph.isSingle(chartData);
  // Sorts copies, so the arrays inside chartData keep their order.
  const groups = [...chartData.values()].map((pieces) =>
    pieces.toSorted((first, second) => first.data.time[0] - second.data.time[0]),
  );
  // With several collars and types a name reads like "36976 ACC - x"; with one of each only "x" is
  // left.
  const nameOf = ({ collarId, dataType }: MotionSessionDto, axis: string) => {
    const prefix = [...(isSingleCollar ? [] : [collarId]), ...(isSingleType ? [] : [dataType])].join(' ');
    return prefix ? `${prefix} - ${axis}` : axis;
  };

  // Left out once several collars are shown. Pieces without temperatures add no points.
  const temperatures = groups
    .filter((pieces) => isSingleCollar && pieces.some(({ data }) => data.temperature))
    .map((pieces) => graph.temperatureSerie(interruptedLine(pieces.map(temperaturePoints))));
  const axes = groups.flatMap((pieces) =>
    axisLetters.map((axis, axisIndex) => {
      // The first piece speaks for its whole group in colour and name.
      const { session } = pieces[0];
      // Goes through valueText and back, so the line shows the same number as the text.
      const points = ({ data: { time, xyz } }: DataPiece) =>
        Array.from(time, (at, index): TimePoint => [at, Number(valueText(xyz[axisIndex][index]))]);
      return graph.serie(interruptedLine(pieces.map(points)), session.dataType, axis, nameOf(session, axis));
    }),
  );
  return [...temperatures, ...axes];
}

/** One line with gaps, because a chart of thousands of lines takes long. A lone point shows only with a symbol. */
function interruptedLine(pieces: TimePoint[][]): LinePoint[] {
  // The gap repeats the last time: points at 0 and 10 are followed by [10, null]. Without it the
  // chart would join the end of one piece to the start of the next.
  return pieces.flatMap((points): LinePoint[] => {
    if (points.length === 0) return [];
    const gap: LinePoint = [points[points.length - 1][0], null];
    return points.length === 1 ? [{ value: points[0], symbol: 'circle', symbolSize: 3 }, gap] : [...points, gap];
  });
}

/**
 * A missing reading is skipped without a gap, so the line runs straight between its neighbours. A
 * reading of 20 is drawn at 2.
 */
function temperaturePoints({ data: { temperature } }: DataPiece): TimePoint[] {
  if (!temperature) return [];
  return [...temperature.values].flatMap((degrees, index): TimePoint[] =>
    degrees === noTemperature ? [] : [[temperature.time[index], degrees / temperatureScale]],
  );
}
