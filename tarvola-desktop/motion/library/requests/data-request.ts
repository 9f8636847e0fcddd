import type { MotionDataRequest } from '#common/records/motion/motion-data';
import { BinFormatEnum } from '../foundation/enums';

export interface DataRequest extends MotionDataRequest {
  /**
   * The window begins where another one of the same recording ends. A sample exactly on that instant is then
   * delivered once; without this, both ends of a window are excluded.
   */
  startsAtJoin?: boolean;
}

export type TemperatureRequest = Pick<MotionDataRequest, 'session' | 'startDate' | 'endDate'>;

/** One entry for each sector; the time is 0 for a sector that has none. */
export interface TemperatureSeries {
  /** Milliseconds since 1970. */
  time: Float64Array;
  temperature: Int8Array;
}

export const NO_TEMPERATURE = -128;

/** Motion loggers record no temperature. */
export function wantsTemperature({ responseIncludes, session }: DataRequest): boolean {
  return Boolean(responseIncludes.temperature) && session.binFormat !== BinFormatEnum.MOTION;
}
