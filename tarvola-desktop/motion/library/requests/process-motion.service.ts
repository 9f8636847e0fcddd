import type { MotionDataResponse } from '#common/records/motion/motion-data';
import { FloatCalc } from '../calc/float.calc';
import { splitVedba } from '../calc/split-vedba';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import { DataTypeEnum } from '../foundation/enums';
import { TimeUtil } from '../foundation/time.util';
import { wantsTemperature, type DataRequest } from './data-request';
import type { MotionChunk } from './process-motion-import.service';

export class ProcessMotionService {
  /** Thins one chunk into the series that the request asks for. */
  static do({ data, time, temperature, startData, endData }: MotionChunk, request: DataRequest): MotionDataResponse {
    const { session, responseIncludes: wanted, sampleRateInHz = session.sampleRate } = request;
    const factor = Math.min(Math.round(session.sampleRate / sampleRateInHz), time.length);
    const response: MotionDataResponse = {};
    if (wanted.xyz) response.xyz = XYZDataCalc.sample(data, factor);
    if (wanted.deltas) response.deltas = XYZDataCalc.sample(XYZDataCalc.toAbs(XYZDataCalc.toDelta(data)), factor);
    if (wanted.magnitude) response.magnitude = XYZDataCalc.magnitude(XYZDataCalc.sample(data, factor));
    // A chunk at the edge of the file has it too, from its own samples alone, so that the series stay aligned.
    if (wanted.vedba && session.dataType === DataTypeEnum.ACC) {
      response.vedba = FloatCalc.sample(splitVedba(data, TimeUtil.delta(time), startData, endData), factor);
    }
    if (wanted.time) response.time = FloatCalc.toAdd(FloatCalc.sample(time, factor), TimeUtil.time2000());
    if (wantsTemperature(request)) response.temperature = temperature;
    return response;
  }
}
