/*
 * Brings a text table into the motion store by way of a temporary binary file. The collar is found
 * and checked first, so a refused one costs no conversion. The table is then read in chunks whose
 * whole lines go to one `CsvConversion`, and the result is handed to `importBin`. The temporary
 * folder is removed whether or not this succeeds.
 */
import { mkdtemp, rm, stat } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { ErrorEnum } from '#common/error.enum';
import { ProgressTitleEnum } from '#desktop/support/enums/progress.enum';
import { FileUtil } from '#desktop/support/file.util';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { checkOwnCollar, importBin } from '../transfer/file-import';
import { CsvConversion } from './csv-conversion';

const READ_CHUNK_SIZE = 4 * 2 ** 20;
const CHUNKS_PER_REPORT = 4;
const HEAD_SIZE = 256;
const DATE_LIKE = /\b20\d\d[-_.]?\d\d[-_.]?\d\d(\d{6})?\b/g;

/** Imports an acceleration recording that exists only as a text table. */
export class CsvImportMotionHardware {
  static async do(path: string, onPlaced?: () => void): Promise<void> {
    const collarId = CsvImportMotionHardware.extractCollarId(path);
    await checkOwnCollar(collarId);
    const folder = await mkdtemp(join(tmpdir(), 'tarvola-csv-'));
    try {
      const converted = await CsvImportMotionHardware.convertCsvToBin(path, collarId, folder);
      await importBin(converted.path, onPlaced);
    } finally {
      await rm(folder, { recursive: true, force: true });
    }
  }

  static extractCollarId(path: string): number {
    const name = FileUtil.nameFromPath(path);
    const head = () => (FileUtil._exists(path) ? FileUtil._read(path, 0, HEAD_SIZE).toString() : '');
    // The order matters: `COLLAR_- 77 acc5.csv` is collar 77, not 5. The file's head is read only
    // when the name has neither word, and bare digits come last, with dates taken out first.
    const match =
      /collar[_\s-]*(\d+)/i.exec(name) ??
      /(?:acc|mag)[_\s-]*(\d+)/i.exec(name) ??
      /^\uFEFF?collar\s*:\s*(\d+)/im.exec(head()) ??
      /(\d{4,7})/.exec(name.replace(DATE_LIKE, '')) ??
      /(\d{4,7})/.exec(name);
    if (!match) throw `${ErrorEnum.WRONG_FILENAME}: could not find Collar ID in ${name}`;
    return Number(match[1]);
  }

  /** Writes the motion file into `folder`, reading the table a chunk at a time. */
  static async convertCsvToBin(
    path: string,
    collarId: number,
    folder: string,
    onProgress = (percent: number) => {
      if (ProgressWindowService.isOpen(ProgressTitleEnum.MOTION_IMPORT)) ProgressWindowService.progress(percent);
    },
  ): Promise<{ path: string; sectorCount: number }> {
    const { size } = await stat(path);
    const conversion = new CsvConversion(path, collarId, folder);
    for (let offset = 0, chunks = 1; offset < size; chunks++) {
      const bytes = FileUtil._read(path, offset, Math.min(READ_CHUNK_SIZE, size - offset));
      if (bytes.length === 0) break;
      // Ends the chunk behind its last line break, so that no line or multi-byte character is
      // split; the rest is read again with the next chunk. Without a break the whole chunk is
      // taken, as a length of 0 would loop forever.
      const length = offset + bytes.length >= size ? bytes.length : bytes.lastIndexOf('\n') + 1 || bytes.length;
      for (const text of bytes.toString('utf8', 0, length).split('\n')) {
        // Trimming also drops a byte-order mark.
        const line = text.trim();
        if (line) conversion.addLine(line, offset);
      }
      offset += length;
      // Stops at 90, since `importBin` still has to run.
      if (chunks % CHUNKS_PER_REPORT === 0) onProgress(Math.max(1, Math.round((offset / size) * 90)));
      // The reads block, so this gives the event loop a turn between chunks.
      await setImmediate();
    }
    return conversion.finish();
  }
}
