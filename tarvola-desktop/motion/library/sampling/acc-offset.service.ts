/*
 * Fits a sphere to the calm accelerometer readings of successive windows and returns the centre
 * correction and radius of each. `do` splits the recording and works inside a calibration, either
 * on this thread through `doAll` or with worker threads; `doSingle` handles one window.
 */
import type { Vector3 } from '#common/records/geometry';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { withCalibration } from '../calibration/with-calibration';
import type { AccOffsetSettings } from '../config/acc-offset.config';
import { TimeUtil } from '../foundation/time.util';
import type { TimeWindow } from '../foundation/types';
import { SampleImportService } from '../surveys/sample-import.service';
import { GetThread } from '../thread/get.thread';
import { RunThread } from '../thread/run.thread';
import { filter, withoutDuplicates } from './point-filter';
import { initialOffset, sphere } from './sensor-fits';

/**
 * A sphere has four unknowns, the three coordinates of its centre and its radius, so fewer points
 * cannot determine it.
 */
const POINTS_OF_A_SPHERE = 4;

export interface AccOffsetResult {
  startDate: string;
  endDate: string;
  /** To be added to the raw readings. */
  xyz: Vector3;
  radius: number;
}

/** Shows how the accelerometer's offset drifts through a long recording. */
export class AccOffsetService {
  /** Windows with too few points are left out. */
  static async do(session: MotionSessionDto, config: AccOffsetSettings): Promise<AccOffsetResult[]> {
    const [startTime, endTime] = [session.startDate, session.endDate].map(TimeUtil.fromString);
    const windows = TimeUtil.splitWindow(startTime, endTime, config.time.window, config.time.step);
    // Without a thread count all windows are worked through on the calling thread.
    const { threads = 0 } = config;
    // The readers find their recording in a calibration. Its magnetic field is never opened here.
    return withCalibration({ accSession: session, magSession: session }, [], undefined, () =>
      threads > 0
        ? RunThread.accOffset(GetThread.accOffset(windows, config, threads))
        : AccOffsetService.doAll(windows, config),
    );
  }

  static doAll(windows: TimeWindow[], config: AccOffsetSettings): AccOffsetResult[] {
    // An undefined result becomes an empty list, which `flatMap` drops, so there can be fewer
    // results than windows.
    return windows.flatMap((window) => AccOffsetService.doSingle(...window, config) ?? []);
  }

  static doSingle(startTime: number, endTime: number, config: AccOffsetSettings): AccOffsetResult | undefined {
    const { staticAcc, vedba } = SampleImportService.acc(startTime, endTime, config.amount);
    const points = withoutDuplicates(filter(staticAcc, vedba, config.minVedba.acc), config.reduceDuplicates.acc);
    if (points[0].length < POINTS_OF_A_SPHERE) return undefined;
    // The starting offset is taken from all static readings, including those that the filters
    // removed.
    const { offset, radius } = sphere(points, { offset: initialOffset(staticAcc), radius: 1 });
    return { startDate: TimeUtil.toIsoString(startTime), endDate: TimeUtil.toIsoString(endTime), xyz: offset, radius };
  }
}
