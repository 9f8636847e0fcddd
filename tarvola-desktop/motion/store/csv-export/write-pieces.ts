import { appendFile } from 'node:fs/promises';
import { ErrorEnum } from '#common/error.enum';
import { FileUtil } from '#desktop/support/file.util';
import { writeExport } from '#desktop/support/progress/write-export';
import { MotionEndpoint } from '../../library/motion.endpoint';
import { whileInPlace } from '../store-access';
import type { Piece } from './export-plan';

export const TIME_COLUMN = 'Date ISO String';
export const TEMPERATURE_COLUMN = 'Temperature [°C]';

/** What a piece puts into its file. The header lines are used when the piece is the file's first. */
export interface PieceText {
  headerLines: string[];
  rows: string | Uint8Array;
}

/** A sector may have been begun without a sample yet, but where none has a time, the recording cannot be read. */
function checkReadable(piece: Piece): void {
  if (!MotionEndpoint.temperature(piece).time.some(Boolean)) throw ErrorEnum.NOT_FOUND;
}

/** Writes the pieces in order. A cancelled export keeps the files that it has written. */
export async function writePieces(
  pieces: Piece[],
  render: (piece: Piece) => PieceText | Promise<PieceText>,
  exporter: { cancel: boolean },
  onProgress: (percent: number) => void,
): Promise<void> {
  const stopWhenCancelled = () => {
    if (exporter.cancel) throw ErrorEnum.CANCEL;
  };
  for (const [index, piece] of pieces.entries()) {
    await writeExport(piece.path, async () => {
      const { headerLines, rows } = await whileInPlace(piece.session, async (session) => {
        const text = await render({ ...piece, session });
        stopWhenCancelled();
        if (text.rows.length === 0) checkReadable({ ...piece, session });
        return text;
      });
      // A day without samples gets no file.
      if (rows.length === 0) return;
      if (!FileUtil._exists(piece.path)) FileUtil.initFile(piece.path, `${headerLines.join('\n')}\n`);
      await appendFile(piece.path, rows);
      stopWhenCancelled();
    });
    onProgress((100 * (index + 1)) / pieces.length);
  }
  if (!pieces.some(({ path }) => FileUtil._exists(path))) throw ErrorEnum.NOT_FOUND;
}
