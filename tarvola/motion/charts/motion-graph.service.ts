/*
 * Supplies the series, axes, tooltips and grid settings from which the 2-D and 3-D charts of
 * motion samples are assembled. The methods return plain option objects and keep no state, so
 * charts can share the service. Two conventions tie them together: temperatures arrive already
 * divided by temperatureScale, and a sphere is drawn around the negated offset, both in its
 * surface and in its bounds. Only the offset estimate leaves the page, through the desktop bridge.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { MotionDataType } from '#common/records/enumerations/motion';
import type { Vector3 } from '#common/records/geometry';
import type { MotionOffsetResult } from '#common/records/motion/motion-data';
import { RoadService } from '#web/core/bridge/road.service';
import { toDateTime } from '#web/shared/dates/date-time';
import type { ChartData } from '../data/data-piece';
import { day, hour, minute, timeText } from '../time/time-span';

/**
 * The order matters: a letter's position is also the index of its values in the samples and in a
 * 3-D point.
 */
export const axisLetters = ['x', 'y', 'z'] as const;
export type AxisLetter = (typeof axisLetters)[number];

/** A time in milliseconds and a value. */
export type TimePoint = [time: number, value: number];

/** A point of a line, a gap in it, or a point with a symbol of its own. */
export type LinePoint =
  TimePoint | [time: number, value: null] | { value: TimePoint; symbol: string; symbolSize: number };

/**
 * A missing radius counts as 1 both when drawing and when finding the bounds.
 */
export type Sphere = Pick<MotionOffsetResult, 'offset'> & { radius?: number };

export const temperatureName = 'Temperature';
/** Temperatures share the samples' value axis, on which they are drawn this many times smaller. */
export const temperatureScale = 10;

const axisColors: Record<MotionDataType, Record<AxisLetter, string>> = {
  ACC: { x: '#627CDC', y: '#FBDB55', z: '#A6E17C' },
  MAG: { x: '#F66F6E', y: '#55B27D', z: '#8AD3F6' },
};

/** Without a height of its own, a line is as high as a Chinese character is wide, which not every system can draw. */
const labelLine = { lineHeight: 16 };
const plainLine = { type: 'line', symbol: 'none', smooth: false, animation: false };
/**
 * Gives 60 steps around the sphere and 30 from pole to pole. A smaller step makes a smoother
 * surface of many more points.
 */
const sphereStep = Math.PI / 30;

/** The parts from which the charts of motion samples are put together. */
@Injectable({ providedIn: 'root' })
export class MotionGraphService {
  private readonly road = inject(RoadService);

  /**
   * Anything but ACC, undefined included, gets the MAG colours.
   */
  color(dataType: MotionDataType | undefined, axis: AxisLetter): string {
    return axisColors[dataType === 'ACC' ? 'ACC' : 'MAG'][axis];
  }

  serie(data: LinePoint[], dataType: MotionDataType | undefined, axis: AxisLetter, name: string = axis) {
    const color = this.color(dataType, axis);
    return { ...plainLine, name, data, lineStyle: { width: 1, color }, itemStyle: { color } };
  }

  /**
   * The tooltip multiplies back what the scale took away, so a point drawn at 2 reads "20 °C".
   * Scaling the points and this formatter must change together.
   */
  temperatureSerie(data: LinePoint[]) {
    return {
      ...plainLine,
      name: temperatureName,
      data,
      z: 1,
      lineStyle: { width: 1, color: '#ccc' },
      itemStyle: { color: '#ccc' },
      areaStyle: { color: 'rgba(200, 200, 200, 0.2)' },
      tooltip: { valueFormatter: (value: number) => `${Math.round(value * temperatureScale)} °C` },
    };
  }

  tooltip() {
    const formatter = ({ value }: { value: number }) => timeText(value);
    return { trigger: 'axis', confine: true, axisPointer: { label: { formatter } } };
  }

  tooltip3D() {
    // Only scatter points get a text; the empty string for other series leaves the sphere and
    // lines without one. A point's value holds x, y, z and then its time.
    const formatter = ({ seriesType, value }: { seriesType?: string; value?: number[] }) => {
      if (seriesType !== 'scatter3D' || !value) return '';
      // The space stands where a minus would, so the digits line up: 0.5 gives " 0.500" and -0.25
      // gives "-0.250". This needs the monospace, preformatted block below.
      const signed = (coordinate: number) => `${coordinate < 0 ? '' : ' '}${coordinate.toFixed(3)}`;
      const coordinates = axisLetters.map((axis, index) => `${axis.toUpperCase()}: ${signed(value[index])}`);
      // An empty time text is dropped, so it leaves no blank first line.
      const lines = [timeText(value[3]), ...coordinates].filter(Boolean);
      return `<div class="monospace" style="white-space: pre">${lines.join('\n')}</div>`;
    };
    return { confine: true, formatter };
  }

  /** The ends are ISO texts or milliseconds, and choose the form of the labels. */
  xAxis(start?: string | number, end?: string | number) {
    // Without both ends there is no formatter, and the axis keeps the library's own labels.
    const formatter = this.updateXAxisTimeLabel(start, end);
    return {
      type: 'time',
      animation: false,
      splitLine: { show: false },
      ...(formatter && { axisLabel: { ...labelLine, rotate: 30, hideOverlap: true, formatter } }),
    };
  }

  updateXAxisTimeLabel(start?: string | number, end?: string | number): ((time: number) => string) | undefined {
    // Compares with undefined because 0 is a valid time in milliseconds.
    if (start === undefined || end === undefined) return undefined;
    const format = labelFormat(new Date(end).getTime() - new Date(start).getTime());
    // Month names follow the browser's language, while digits and calendar are fixed whatever that
    // language implies.
    const locale = { locale: navigator.language, numberingSystem: 'latn', outputCalendar: 'gregory' } as const;
    return (time) => toDateTime(time, 'utc').toFormat(format, locale);
  }

  /**
   * Looks at the first piece of each group, so no group may be empty. With no groups at all both
   * answers are true, since nothing is compared.
   */
  isSingle(chartData: ChartData): { isSingleCollar: boolean; isSingleType: boolean } {
    const sessions = [...chartData.values()].map(([first]) => first.session);
    return {
      isSingleCollar: sessions.every(({ collarId }) => collarId === sessions[0].collarId),
      isSingleType: sessions.every(({ dataType }) => dataType === sessions[0].dataType),
    };
  }

  /**
   * Gives undefined, not an empty stream, when there is no desktop bridge, so callers have to
   * allow for that.
   */
  estimateOffset(data: Vector3[]): Observable<MotionOffsetResult> | undefined {
    return this.road.desktop?.motion.getOffset({ data });
  }

  /**
   * The offset is subtracted from each coordinate: with radius 1 and an x offset of 0.1 the
   * surface runs from -1.1 to 0.9 along x. Here u turns around the z axis and v goes from pole to
   * pole.
   */
  sphereSerie({ offset: [x, y, z], radius = 1 }: Sphere, color = axisColors.ACC.x) {
    return {
      type: 'surface',
      parametric: true,
      silent: true,
      animation: false,
      shading: 'lambert',
      itemStyle: { color, opacity: 0.25 },
      wireframe: { show: true, lineStyle: { color, width: 0.75, opacity: 0.6 } },
      parametricEquation: {
        u: { min: -Math.PI, max: Math.PI, step: sphereStep },
        v: { min: 0, max: Math.PI, step: sphereStep },
        x: (u: number, v: number) => radius * Math.sin(v) * Math.sin(u) - x,
        y: (u: number, v: number) => radius * Math.sin(v) * Math.cos(u) - y,
        z: (_: number, v: number) => radius * Math.cos(v) - z,
      },
    };
  }

  /**
   * One pair of bounds for all three axes, widened only where the sphere needs it. An offset of
   * 0.3 with radius 1 spans -1.3 to 0.7, so low becomes -1.3 and high stays 1.1.
   */
  sphereBounds({ offset, radius = 1 }: Sphere, low = -1.1, high = 1.1): { low: number; high: number } {
    return {
      low: Math.min(low, ...offset.map((shift) => -shift - radius)),
      high: Math.max(high, ...offset.map((shift) => -shift + radius)),
    };
  }

  /**
   * The placement follows the box sizes and the camera follows autoRotate, so a caller can
   * override either.
   */
  grid3D(placement: object = {}, autoRotate = false, camera: object = {}) {
    return {
      // At the library's own size the nearest corner leaves the picture.
      boxWidth: 85,
      boxHeight: 85,
      boxDepth: 85,
      ...placement,
      axisLine: { lineStyle: { color: '#ccc' } },
      axisLabel: { ...labelLine, color: '#555' },
      axisPointer: {
        lineStyle: { color: '#000', type: 'dashed' },
        label: { formatter: (value: number) => Number(value).toFixed(2) },
      },
      light: { main: { intensity: 1.2, shadow: false, alpha: 30, beta: 40 }, ambient: { intensity: 0.4 } },
      viewControl: { autoRotate, ...camera },
    };
  }

  /** The three value axes of a cube. */
  axes3D(min: number, max: number) {
    // The three axes share their range, and the box has equal sides by default, so a sphere keeps
    // its shape.
    const axis = (name: AxisLetter) => ({
      type: 'value',
      name,
      nameTextStyle: { color: '#555', lineHeight: 22 },
      min,
      max,
    });
    return { xAxis3D: axis('x'), yAxis3D: axis('y'), zAxis3D: axis('z') };
  }
}

/**
 * The limits are exclusive: exactly four days still shows day and time, and exactly ten minutes
 * still shows seconds.
 */
function labelFormat(length: number): string {
  if (length > 4 * day) return 'yyyy-MM-dd';
  if (length > 16 * hour) return 'd MMM HH:mm';
  return length > 10 * minute ? 'HH:mm' : 'HH:mm:ss';
}
