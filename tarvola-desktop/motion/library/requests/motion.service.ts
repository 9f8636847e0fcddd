/*
 * Answers requests for the samples of a session: it settles the rate, cuts the window into slices
 * for workers, reads a slice and trims the outcome to its window. `do` chooses between single
 * samples and the full path, where `ProcessMotionImportService` hands out chunks of sectors,
 * `ProcessMotionService` thins them, `fuse` joins them and `cut` removes what lies outside the
 * window. The import cursor belongs to the thread, so one full read has to finish before the next
 * one starts. `temperature` goes its own way and reads one value and one time from each sector.
 */
import type { MotionDataResponse } from '#common/records/motion/motion-data';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { FloatCalc } from '../calc/float.calc';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import { ArrayUtil } from '../foundation/array.util';
import { DataTypeEnum } from '../foundation/enums';
import { TimeUtil } from '../foundation/time.util';
import type { XYZ } from '../foundation/types';
import { isFlipped } from '../sectors/import-session';
import { ImportService } from '../sectors/import.service';
import { SectorCorrectService } from '../sectors/sector-correct.service';
import { SectorFindService } from '../sectors/sector-find.service';
import { SectorImportService } from '../sectors/sector-import.service';
import { int8, samplesPerSector, SectorOffset } from '../sectors/sector-layout';
import { SectorParseService } from '../sectors/sector-parse.service';
import { NO_TEMPERATURE, type DataRequest, type TemperatureRequest, type TemperatureSeries } from './data-request';
import { ProcessMotionImportService } from './process-motion-import.service';
import { ProcessMotionSingleService } from './process-motion-single.service';
import { ProcessMotionService } from './process-motion.service';

type Window = Pick<DataRequest, 'startDate' | 'endDate' | 'startsAtJoin'>;

const THREADING_THRESHOLD = TimeUtil.minutes(10);
const TEMPERATURE_BATCH = 512;
const threeAxisSeries = ['xyz', 'deltas'] as const;
const scalarSeries = ['magnitude', 'vedba'] as const;

/**
 * Leaves out parts without the series, so the fuse functions receive arrays only.
 */
function seriesOf<Key extends keyof MotionDataResponse>(parts: MotionDataResponse[], key: Key) {
  return parts.map((part) => part[key]).filter((series) => series !== undefined);
}

function readTemperatures({ session, startDate, endDate }: TemperatureRequest): TemperatureSeries {
  const [start, end] = [startDate, endDate].map(TimeUtil.fromString);
  const { startIndex, endIndex } = SectorFindService.range(start, end);
  // An empty range gives empty arrays; a negative length would make the typed array constructors
  // throw.
  const count = Math.max(0, endIndex - startIndex);
  const series = { time: new Float64Array(count), temperature: new Int8Array(count) };
  let reference: number | undefined;
  // With 1300 sectors the batches hold 512, 512 and 276, and `done + i` is the place of a sector
  // in the whole series.
  for (let done = 0; done < count; done += TEMPERATURE_BATCH) {
    SectorImportService.sectors(startIndex + done, Math.min(TEMPERATURE_BATCH, count - done)).forEach((sector, i) => {
      // Temperature and time are both read from the sector as `shift` leaves it, so this comes
      // first. `reference` is the time of the latest sector that had one, still without the 2000
      // offset.
      SectorCorrectService.shift(sector, session.binFormat, session.dataType, 0, reference);
      series.temperature[done + i] = int8(sector, SectorOffset.TEMPERATURE);
      const time = SectorParseService.time(sector);
      // The temperature is already stored here and the time stays 0, so both arrays keep one entry
      // for each sector.
      if (typeof time !== 'number') return;
      series.time[done + i] = time + TimeUtil.time2000();
      reference = time;
    });
  }
  return series;
}

/** The samples of one session between two instants, thinned to a wanted number or rate. */
export class MotionService {
  /** Fills in `sampleRateInHz` and `sampleSize`, each from the other, within the session's rate and the limit. */
  static setSampleRate(request: DataRequest, limit?: number): void {
    const rate = request.session.sampleRate;
    const available = Math.round((MotionService.duration(request) / 1000) * rate);
    // A wanted rate goes before a wanted size. One hour at 25 Hz has 90,000 samples, so a size of
    // 18,000 gives 18,000 / 90,000 * 25 = 5 Hz.
    const wanted = request.sampleRateInHz || (request.sampleSize ? (request.sampleSize / available) * rate : rate);
    request.sampleRateInHz = Math.min(wanted, rate);
    request.sampleSize ||= Math.round((available * request.sampleRateInHz) / rate);
    if (limit && request.sampleSize > limit) {
      // The limit overrides both wishes. A day at 25 Hz has 2,160,000 samples, so a limit of
      // 500,000 gives 5.79, rounded to 6 Hz. For 30 days the rate rounds to 0, which `isSingle`
      // still counts as less than one sample a sector.
      request.sampleSize = limit;
      request.sampleRateInHz = Math.round((limit / available) * rate);
    }
  }

  static duration({ startDate, endDate }: Window): number {
    return TimeUtil._duration(startDate, endDate);
  }

  static doThreads(request: Window): boolean {
    return MotionService.duration(request) > THREADING_THRESHOLD;
  }

  /** Requests over consecutive slices of the window. */
  static split(request: DataRequest, amount: number): DataRequest[] {
    const count = amount || 1;
    // Rounding can leave a few milliseconds over, so the last slice ends on the request's own end:
    // 100,000 ms in three parts gives 33,333, 33,333 and 33,334.
    const slice = Math.round(MotionService.duration(request) / count);
    return ArrayUtil.index(count).map((i) => ({
      ...request,
      startDate: TimeUtil.addMillies(request.startDate, i * slice),
      endDate: i === count - 1 ? request.endDate : TimeUtil.addMillies(request.startDate, (i + 1) * slice),
      sampleSize: Math.round((request.sampleSize ?? 0) / count),
      startsAtJoin: i > 0 || request.startsAtJoin,
    }));
  }

  /** A worker's part: one slice, or nothing when it holds no sector. */
  static do(request: DataRequest): MotionDataResponse | undefined {
    return MotionService.isSingle(request) ? ProcessMotionSingleService.do(request) : MotionService.doFull(request);
  }

  /** Only when less than one sample of each sector is wanted. */
  static isSingle({ sampleType, session, sampleRateInHz = session.sampleRate }: DataRequest): boolean {
    // With 166 samples in a sector recorded at 25 Hz, this holds below 25 / 166, about 0.15 Hz.
    return sampleType === 'single' && sampleRateInHz * samplesPerSector(session.isFullResolution) < session.sampleRate;
  }

  static doFull(request: DataRequest): MotionDataResponse | undefined {
    const { startDate, endDate, session } = request;
    const parts: MotionDataResponse[] = [];
    ProcessMotionImportService.start(TimeUtil.fromString(startDate), TimeUtil.fromString(endDate), session);
    // `next` moves the cursor even when it returns nothing, so undecodable sectors cannot keep the
    // loop going.
    while (!ProcessMotionImportService.isDone()) {
      const chunk = ProcessMotionImportService.next();
      if (chunk) parts.push(ProcessMotionService.do(chunk, request));
    }
    // Fusing comes first, because `cut` searches one time series for both ends of the window.
    const response = MotionService.fuse(parts);
    return response && MotionService.cut(response, request);
  }

  /** Concatenates the series that the first part has. */
  static fuse(parts: MotionDataResponse[]): MotionDataResponse | undefined {
    // No parts give undefined, and a single part is passed on without copying.
    if (parts.length < 2) return parts.at(0);
    const [first] = parts;
    const fused: MotionDataResponse = {};
    for (const key of threeAxisSeries) {
      if (first[key]) fused[key] = XYZDataCalc.fuse(...seriesOf(parts, key));
    }
    for (const key of scalarSeries) {
      if (first[key]) fused[key] = FloatCalc.fuse(...seriesOf(parts, key));
    }
    if (first.time) fused.time = FloatCalc.fuse(...seriesOf(parts, 'time'));
    if (first.temperature) fused.temperature = FloatCalc.fuse(...seriesOf(parts, 'temperature'));
    return fused;
  }

  /** Keeps the samples strictly inside the window, and one on its start when that is a join. */
  static cut(response: MotionDataResponse, { startDate, endDate, startsAtJoin }: Window): MotionDataResponse {
    const { time, temperature } = response;
    if (!time) return response;
    const [startTime, endTime] = [Date.parse(startDate), Date.parse(endDate)];
    const isInside = (instant: number) =>
      (startsAtJoin ? instant >= startTime : instant > startTime) && instant < endTime;
    // When no sample is inside, both searches return -1, so start and end become 0 and every slice
    // is empty.
    const start = Math.max(0, time.findIndex(isInside));
    const end = time.findLastIndex(isInside) + 1;

    const result: MotionDataResponse = { time: time.slice(start, end) };
    for (const key of threeAxisSeries) {
      if (response[key]) result[key] = XYZDataCalc.slice(response[key], start, end);
    }
    for (const key of scalarSeries) {
      if (response[key]) result[key] = response[key].slice(start, end);
    }
    if (temperature) {
      // Temperatures count sectors, not samples. With 2 sectors and 332 times, samples 137 to 256
      // become entries 0.83 to 1.54, and rounding outwards keeps both sectors.
      const share = temperature.length / time.length;
      result.temperature = temperature.slice(Math.floor(start * share), Math.ceil(end * share));
    }
    return result;
  }

  /** The memory that a worker hands over in place of a copy. */
  static transferList(response?: MotionDataResponse): ArrayBuffer[] {
    const { xyz = [], deltas = [], magnitude, vedba, time, temperature } = response ?? {};
    const buffers = [...xyz, ...deltas, magnitude, vedba, time, temperature].map((series) => series?.buffer);
    // Series may share a buffer, and a transfer list that names one twice is refused with an
    // error.
    return [...new Set(buffers.filter((buffer) => buffer instanceof ArrayBuffer))];
  }

  /** Takes a lone 0 between neighbours that are nowhere near 0 for a missing reading. */
  static correctTemperature({ temperature }: Pick<MotionDataResponse, 'temperature'>): void {
    // A neighbour beyond either end counts as -128 and so as far from 0, which lets a lone 0 at
    // the edge be marked too.
    const isFarFromZero = (value = NO_TEMPERATURE) => Math.abs(value) > 2;
    temperature?.forEach((value, i) => {
      // Two zeros in a row protect each other: 20, 0, 21, 0, 0, 22 becomes 20, -128, 21, 0, 0, 22.
      if (value === 0 && isFarFromZero(temperature[i - 1]) && isFarFromZero(temperature[i + 1])) {
        temperature[i] = NO_TEMPERATURE;
      }
    });
  }

  /** Acceleration is answered in stored order, the magnetic field with x and y exchanged. */
  static correctAxis(
    response: MotionDataResponse | undefined,
    session: MotionSessionDto,
  ): MotionDataResponse | undefined {
    if (!response) return undefined;
    if (session.dataType !== DataTypeEnum.MAG && !(isFlipped(session) && response.xyz)) return response;
    // Only the axis arrays change places; their samples are neither copied nor altered.
    const exchange = ([x, y, z]: XYZ): XYZ => [y, x, z];
    for (const key of threeAxisSeries) {
      if (response[key]) response[key] = exchange(response[key]);
    }
    return response;
  }

  /** Runs on the calling thread and leaves a calibration in progress there undisturbed. */
  static temperature(request: TemperatureRequest): TemperatureSeries {
    const series = ImportService.withRecording(request.session, () => readTemperatures(request));
    MotionService.correctTemperature(series);
    return series;
  }
}
