import { join } from 'node:path';
import { TimeUtil } from '#desktop/support/time.util';
import { MotionEndpoint } from '../../library/motion.endpoint';
import { NO_TEMPERATURE } from '../../library/requests/data-request';
import { type CsvExport, getCalls, type Piece, separatorOf } from './export-plan';
import { TEMPERATURE_COLUMN, TIME_COLUMN, writePieces } from './write-pieces';

function temperatureRows(piece: Piece, separator: string): string[] {
  const { time, temperature } = MotionEndpoint.temperature(piece);
  // The sector that runs into a piece comes with it, but belongs to the time before. Erased sectors have the time 0.
  const [start, end] = [piece.startDate, piece.endDate].map((date) => Date.parse(date));
  return [...temperature].flatMap((degrees, sector) => {
    if (time[sector] < start || time[sector] >= end) return [];
    return [`${TimeUtil.toString(Math.floor(time[sector]))}${separator}${degrees === NO_TEMPERATURE ? '' : degrees}\n`];
  });
}

/** Exports the temperature of every sector of some sessions as CSV files. */
export class CsvTemperatureExportMotionHardware {
  /** Set to stop the running export. */
  static cancel = false;

  static async do(options: CsvExport, folder: string, _threads: number, onProgress: (percent: number) => void) {
    CsvTemperatureExportMotionHardware.cancel = false;
    const [{ collarId }] = options.sessions;
    const separator = separatorOf(options);
    const headerLines = [`Collar: ${collarId}`, `${TIME_COLUMN}${separator}${TEMPERATURE_COLUMN}`];
    const render = (piece: Piece) => ({ headerLines, rows: temperatureRows(piece, separator).join('') });
    const target = join(folder, `TEMP_${collarId}_${TimeUtil.fileTimestamp()}`);
    const pieces = getCalls(options, target, `TEMP_Collar${collarId}`);
    await writePieces(pieces, render, CsvTemperatureExportMotionHardware, onProgress);
  }
}
