import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { type ChartData, type DataPiece, noTemperature } from '../../data/data-piece';
import { axisLetters, type MotionGraphService, temperatureScale, type TimePoint } from '../motion-graph.service';

/** One line for each axis of each piece, after the temperatures. A name says only what tells the groups apart. */
export function graphSeries(chartData: ChartData, graph: MotionGraphService) {
  const { isSingleCollar, isSingleType } = graph.isSingle(chartData);
  const pieces = [...chartData.values()].flat();
  const nameOf = ({ collarId, dataType }: MotionSessionDto, axis: string) => {
    const prefix = [...(isSingleCollar ? [] : [collarId]), ...(isSingleType ? [] : [dataType])].join(' ');
    return prefix ? `${prefix} - ${axis}` : axis;
  };

  const temperatures = pieces
    .filter(({ data }) => isSingleCollar && data.temperature)
    .map((piece) => graph.temperatureSerie(temperaturePoints(piece)));
  const axes = pieces.flatMap(({ session, data }) =>
    axisLetters.map((axis, axisIndex) => {
      const values = data.xyz[axisIndex];
      const points = Array.from(data.time, (time, index): TimePoint => [time, Math.round(values[index] * 1e4) / 1e4]);
      return graph.serie(points, session.dataType, axis, nameOf(session, axis));
    }),
  );
  return [...temperatures, ...axes];
}

function temperaturePoints({ data: { temperature } }: DataPiece): TimePoint[] {
  if (!temperature) return [];
  return [...temperature.values].flatMap((degrees, index): TimePoint[] =>
    degrees === noTemperature ? [] : [[temperature.time[index], degrees / temperatureScale]],
  );
}
