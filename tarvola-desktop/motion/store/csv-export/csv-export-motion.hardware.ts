/*
 * Exports the samples of sessions as CSV files. The export is first cut into pieces; `writePieces`
 * then gets these together with `render`, which requests the samples of one piece and turns them
 * into header lines and rows. The class itself is handed over as the holder of `cancel`, a flag
 * that all calls of `do` share and that a new call resets.
 */
import { join } from 'node:path';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { TimeUtil } from '#desktop/support/time.util';
import { MotionEndpoint } from '../../library/motion.endpoint';
import { type CsvExport, getCalls, type Piece, separatorOf } from './export-plan';
import { SampleRows } from './sample-rows';
import { TEMPERATURE_COLUMN, TIME_COLUMN, writePieces } from './write-pieces';

function headerFields({ collarId, dataType, sensorRange }: MotionSessionDto, hasTemperature: boolean): string[][] {
  const isAcceleration = dataType === 'ACC';
  const axes = ['X', 'Y', 'Z'].map((axis) => `${dataType} ${axis} ${isAcceleration ? '[g]' : '[G]'}`);
  return [
    [`Collar: ${collarId}`, ...(isAcceleration ? [`Sensor range: +/-${sensorRange}g`] : [])],
    [TIME_COLUMN, ...axes, ...(hasTemperature ? [TEMPERATURE_COLUMN] : [])],
  ];
}

/** Exports every sample of some sessions as CSV files. */
export class CsvExportMotionHardware {
  /** Set to stop the running export. */
  static cancel = false;

  static async do(options: CsvExport, folder: string, threads: number, onProgress: (percent: number) => void) {
    CsvExportMotionHardware.cancel = false;
    const [{ dataType, collarId }] = options.sessions;
    const name = `${dataType}_${collarId}`;
    const separator = separatorOf(options);
    // One instance serves all pieces to reuse its buffer. The rows of a piece are therefore valid
    // only until the next piece is formatted, and have to be written before that.
    const sampleRows = new SampleRows(separator);
    const responseIncludes = { xyz: true, time: true, temperature: options.withTemperature };

    const render = async ({ session, startDate, endDate }: Piece) => {
      // Unlike a chart's window, a piece holds the sample on its first instant, whether another piece ends there or not.
      const request = { session, startDate, endDate, startsAtJoin: true, responseIncludes };
      const { time, xyz, temperature } = (await MotionEndpoint.data(request, threads)) ?? {};
      // The temperature column depends on what the data holds, not on the option, so that header
      // and rows have the same columns. A piece without data gets its header and no rows.
      return {
        headerLines: headerFields(session, temperature !== undefined).map((fields) => fields.join(separator)),
        rows: time && xyz ? await sampleRows.format({ time, xyz, temperature }) : '',
      };
    };
    const pieces = getCalls(options, join(folder, `${name}-${TimeUtil.fileTimestamp()}`), name);
    await writePieces(pieces, render, CsvExportMotionHardware, onProgress);
  }
}
