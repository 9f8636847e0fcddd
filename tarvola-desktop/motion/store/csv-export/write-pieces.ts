import { appendFile } from 'node:fs/promises';
import { ErrorEnum } from '#common/error.enum';
import { FileUtil } from '#desktop/support/file.util';
import { writeExport } from '#desktop/support/progress/write-export';
import { whileInPlace } from '../store-access';
import type { Piece } from './export-plan';

export const TIME_COLUMN = 'Date ISO String';
export const TEMPERATURE_COLUMN = 'Temperature [°C]';

/** What a piece puts into its file. The header lines are used when the piece is the file's first. */
export interface PieceText {
  headerLines: string[];
  rows: string | Uint8Array;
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
      const { headerLines, rows } = await whileInPlace(piece.session, (session) => render({ ...piece, session }));
      stopWhenCancelled();
      // A recording may have ended before the next day, which then gets no file. Without temperatures a line feed is left.
      if (piece.startDate > piece.session.endDate && rows.length <= 1) return;
      if (!FileUtil._exists(piece.path)) FileUtil.initFile(piece.path, `${headerLines.join('\n')}\n`);
      await appendFile(piece.path, rows);
      stopWhenCancelled();
    });
    onProgress((100 * (index + 1)) / pieces.length);
  }
}
