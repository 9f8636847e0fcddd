import { appendFile } from 'node:fs/promises';
import { ErrorEnum } from '#common/error.enum';
import { MotionSessionEntity } from '#desktop/database/entities/motion/motion-session.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { removeOnFailure } from '#desktop/platform/system/whole-file';
import { FileUtil } from '#desktop/support/file.util';
import { storeLock } from '../store-access';
import type { Piece } from './export-plan';

export const TIME_COLUMN = 'Date ISO String';
export const TEMPERATURE_COLUMN = 'Temperature [°C]';

/** What a piece puts into its file. The header lines are used when the piece is the file's first. */
export interface PieceText {
  headerLines: string[];
  rows: string | Uint8Array;
}

/** The piece with the present path of its recording: each device read gives the file another name. */
async function locate(piece: Piece): Promise<Piece> {
  const { session } = piece;
  const { binFilePath } = (await SelectQuery.dto.oneById(MotionSessionEntity, session.id ?? NaN)) ?? session;
  return { ...piece, session: { ...session, binFilePath } };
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
    const { headerLines, rows } = await storeLock.run(async () => render(await locate(piece)));
    stopWhenCancelled();
    await removeOnFailure(piece.path, async () => {
      if (!FileUtil._exists(piece.path)) FileUtil.initFile(piece.path, `${headerLines.join('\n')}\n`);
      await appendFile(piece.path, rows);
    });
    stopWhenCancelled();
    onProgress((100 * (index + 1)) / pieces.length);
  }
}
