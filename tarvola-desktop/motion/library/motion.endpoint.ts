import type { Vector3 } from '#common/records/geometry';
import type { MotionDataResponse, MotionOffsetRequest, MotionOffsetResult } from '#common/records/motion/motion-data';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { XYZDataCalc } from './calc/xyz-data.calc';
import { XYZCalc } from './calc/xyz.calc';
import { SphereFreeService } from './fits/radial-fits';
import { ArrayUtil } from './foundation/array.util';
import { ThreadTypeEnum } from './foundation/enums';
import type { DataRequest, TemperatureRequest, TemperatureSeries } from './requests/data-request';
import { MotionService } from './requests/motion.service';
import { SectorImportService, type RawSector } from './sectors/sector-import.service';
import type { BinDescriptor } from './sectors/sector-records';
import { SessionHelpService } from './sessions/session-help.service';
import { CheckTimeService, type SectorTimeReport } from './surveys/check-time.service';
import { RunThread } from './thread/run.thread';

/** The shell's way into the library for motion files and their data. */
export class MotionEndpoint {
  /** Fits a sphere to the points and answers what to add to them to centre it. */
  static offset({ data, initialOffset, initialRadius }: MotionOffsetRequest & { data: Vector3[] }): MotionOffsetResult {
    const points = ArrayUtil.fromXYZ(data);
    const start = initialOffset ?? XYZCalc.invert(XYZDataCalc.average(points));
    const { parameter, cost, step } = SphereFreeService.do(XYZDataCalc.add(points, start), initialRadius ?? 1);
    const [x, y, z, radius] = parameter;
    return { offset: XYZCalc.add([x, y, z], start), radius, cost, steps: step.count };
  }

  /** Nothing when the window holds no sector. Writes the negotiated rate and size into `request`. */
  static async data(request: DataRequest, threads: number, limit?: number): Promise<MotionDataResponse | undefined> {
    MotionService.setSampleRate(request, limit);
    const slices = MotionService.split(request, MotionService.doThreads(request) ? threads : 1);
    const parts = await RunThread.motion(slices.map((slice) => ({ type: ThreadTypeEnum.MOTION, request: slice })));
    const response = MotionService.fuse(parts);
    if (response) MotionService.correctTemperature(response);
    return MotionService.correctAxis(response, request.session);
  }

  static temperature(request: TemperatureRequest): TemperatureSeries {
    return MotionService.temperature(request);
  }

  /** All sessions of a file. Only the sectors from `startSector` on are scanned; stored sessions grow in place. */
  static async session(
    bin: BinDescriptor,
    sessionGap: number,
    threads: number,
    startSector = 0,
    stored: MotionSessionDto[] = [],
  ): Promise<MotionSessionDto[]> {
    if (startSector === bin.numberOfSectors) return stored;
    const found = await RunThread.session(SessionHelpService.splitData(bin, threads, startSector, sessionGap));
    return SessionHelpService.fuse([stored.toSorted((a, b) => a.startSector - b.startSector), ...found]);
  }

  static rawSector(bin: BinDescriptor, index: number): RawSector {
    return SectorImportService.singleRaw(bin, index);
  }

  static checkTime(bin: BinDescriptor, hideDailyFf = true): SectorTimeReport {
    return CheckTimeService.do(bin, hideDailyFf);
  }
}
