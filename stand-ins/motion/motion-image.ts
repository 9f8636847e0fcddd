/*
 * Lays the runs and fillers of a recording end to end as stretches of sectors, and computes the
 * bytes of a range only when it is asked for. The constructor settles where each stretch lies and
 * when each run starts. `read` then calls on the stretches that overlap a range, and `chunks`
 * strings such ranges together into the content that `writeMotionFile` streams to disk.
 */
import type { MotionBinFormat, MotionDataType } from '#common/records/enumerations/motion';
import { writeFile } from 'node:fs/promises';
import type { Recording } from './recording';
import { RunEncoder, SECTOR_SIZE } from './run-encoder';

const SECTORS_PER_BLOCK = 64;
const SECTORS_PER_WRITE = 2048;
const DEFAULT_START = Date.UTC(2025, 4, 1);
const TEXT_HEADER = 'QUILLMARK ORBETH KINETIC';

interface Stretch {
  first: number;
  sectors: number;
  write(sector: number, target: Buffer): void;
}

/** The flash memory of a recorder. Sectors are computed as they are read, so its size costs no memory. */
export class MotionImage {
  readonly format: MotionBinFormat;
  readonly dataType: MotionDataType;
  /** Without the padding of the last block. */
  readonly numberOfSectors: number = 0;
  private readonly stretches: Stretch[] = [];

  constructor(private readonly recording: Recording) {
    this.format = recording.format ?? 'COLLAR';
    this.dataType = recording.dataType ?? 'ACC';
    let clock = DEFAULT_START;
    for (const run of recording.runs) {
      const place = { first: this.numberOfSectors, sectors: run.sectors };
      this.numberOfSectors += run.sectors;
      if ('fill' in run) {
        this.stretches.push({ ...place, write: (_, target) => target.fill(run.fill) });
        continue;
      }
      // A stated start wins, and `pause` is then ignored. Otherwise the run follows the end of the
      // run before it; fillers leave the clock as it is.
      const start = run.start === undefined ? clock + (run.pause ?? 0) : new Date(run.start).getTime();
      const encoder = new RunEncoder(this.format, this.dataType, run, start);
      this.stretches.push({ ...place, write: (sector, target) => encoder.write(sector, target) });
      clock = encoder.sectorTime(run.sectors);
    }
  }

  /** Sectors beyond the recording are erased. */
  read(firstSector: number, count: number): Buffer {
    const bytes = Buffer.alloc(count * SECTOR_SIZE, 0xff);
    for (const { first, sectors, write } of this.stretches) {
      const end = Math.min(first + sectors, firstSector + count);
      // For a stretch outside the range `end` is no greater than the starting sector, so nothing
      // is written.
      for (let sector = Math.max(first, firstSector); sector < end; sector++) {
        const at = (sector - firstSector) * SECTOR_SIZE;
        // The subarray shares its memory with `bytes`, so the stretch writes straight into the
        // result. It counts sectors from its own beginning.
        write(sector - first, bytes.subarray(at, at + SECTOR_SIZE));
      }
    }
    return bytes;
  }

  /** The file, a megabyte at a time. */
  *chunks(): Generator<Buffer> {
    // The text takes up a sector of its own, which `numberOfSectors` and `read` do not count.
    if (this.format === 'MOTION') yield Buffer.from(TEXT_HEADER.padEnd(SECTOR_SIZE), 'ascii');
    const unit = this.recording.padToBlock ? SECTORS_PER_BLOCK : 1;
    // With padding, 65 sectors become 128, and `read` gives the last 63 as erased.
    const total = Math.ceil(this.numberOfSectors / unit) * unit;
    for (let first = 0; first < total; first += SECTORS_PER_WRITE) {
      yield this.read(first, Math.min(SECTORS_PER_WRITE, total - first));
    }
  }
}

/** Writes a motion file and answers what the motion library needs to know of it. */
export async function writeMotionFile(filePath: string, recording: Recording, collarId = 1) {
  const image = new MotionImage(recording);
  await writeFile(filePath, image.chunks());
  const { format, dataType, numberOfSectors } = image;
  return { filePath, format, dataType, collarId, numberOfSectors };
}
