/*
 * Brings the current calibration to the point where its fixes are joined by stored path segments
 * and it has a correction. What runs is decided by what the record lacks, asked again before both
 * steps, so a later call takes up where an earlier one stopped. Segments come first, because the
 * correction is found from the stored ones. DrStateService holds the current calibration, its
 * fixes and the status, and must be set up before generate is called.
 */
import { ErrorEnum } from '#common/error.enum';
import type { DrSessionDto } from '#common/records/motion/dead-reckoning';
import { Check } from '#desktop/database/checks/check';
import { CatchUtil } from '#desktop/support/catch.util';
import { LogUtil } from '#desktop/support/log.util';
import { DeadReckoningEndpoint } from '../../library/dead-reckoning.endpoint';
import { DrQueryService } from '../dr-query.service';
import { DrStateService } from './dr-state.service';
import { findCorrection } from './find-correction';
import { runSteps } from './run-steps';

const SEGMENTS_PER_BATCH = 8;
const STATUS_INTERVAL = 250;

/** Computes and stores the paths of a calibrated record, and finds the correction that suits them. */
export class DrGenerateService {
  /** The run that only generates what the session's calibrations lack. */
  static async do(session: DrSessionDto): Promise<void> {
    LogUtil.dr(`generate for collar ${session.collarId}`);
    await runSteps('generate', session, async () => {
      if (DrStateService.find(DrGenerateService.isIncomplete)) await DrGenerateService.generate();
      else DrStateService.isDone = true;
    });
    LogUtil.dr('generate finished.');
    DrStateService.send('ready');
  }

  static needData(): boolean {
    const { dataCount, numberOfPositions } = DrStateService.calibration();
    // N fixes bound N - 1 segments, so 22 fixes are complete at a count of 21. A missing count and
    // 0 both mean that nothing is stored yet.
    return !dataCount || dataCount < numberOfPositions - 1;
  }

  /** `cost2` does not tell: it can be 0, or missing for want of fixes to measure. */
  static needCorrection(): boolean {
    return !DrStateService.calibration().correctionConfig;
  }

  static isIncomplete(): boolean {
    return DrGenerateService.needData() || DrGenerateService.needCorrection();
  }

  static async generate(): Promise<void> {
    if (DrGenerateService.needData()) await DrGenerateService.drData();
    if (DrGenerateService.needCorrection()) await DrGenerateService.correction();
  }

  /** Segments are stored in order, so their count is where an interrupted run goes on. */
  private static async drData(): Promise<void> {
    DrStateService.send('deadReckoning');
    const calibration = DrStateService.calibration();
    const fixes = DrStateService.positions();
    let sentAt = Date.now();
    do {
      const first = calibration.dataCount ?? 0;
      // One fix more than segments, since the last fix of a batch also opens the next one. With 22
      // fixes the batches start at 0, 8 and 16 and give 8 + 8 + 5 = 21 segments.
      const batch = fixes.slice(first, first + SEGMENTS_PER_BATCH + 1);
      const segments = await DeadReckoningEndpoint.deadReckoningData(batch, fixes, calibration);
      const mismatch = `${ErrorEnum.UNEXPECTED_POSITION_COUNT} ${segments.length + 1}!=${batch.length}`;
      // A batch of one fix with no segments would pass the second condition alone, and the loop
      // would then never advance.
      Check.do(segments.length > 0 && segments.length === batch.length - 1, mismatch);
      await DrQueryService.addData(calibration.id, segments);
      // Raised after the segments are stored: the loop condition and the next batch's start both
      // read it.
      calibration.dataCount = first + segments.length;
      if (Date.now() - sentAt >= STATUS_INTERVAL || !DrGenerateService.needData()) {
        DrStateService.send();
        sentAt = Date.now();
      }
    } while (DrGenerateService.needData());
    DrGenerateService.jsonLogAfterGenerate();
  }

  private static async correction(): Promise<void> {
    DrStateService.send('deadReckoning');
    const track = { calibration: DrStateService.calibration(), fixes: DrStateService.positions() };
    const segments = await DrQueryService.getData(track.calibration.id);
    await DrStateService.updateCalibration(await findCorrection(track, segments));
    DrStateService.send();
  }

  private static jsonLogAfterGenerate(): void {
    const { collarId, startDate, endDate, numberOfPositions, creationDate, cost, cost2, sample, attitude } =
      DrStateService.calibration();
    const summary = { collarId, startDate, endDate, numberOfPositions, creationDate, cost, cost2, sample, attitude };
    LogUtil.api(summary, 'dead reckoning results generated').catch(CatchUtil.ignore());
  }
}
