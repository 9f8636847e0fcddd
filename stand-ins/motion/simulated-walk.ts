import type { MotionDataType } from '#common/records/enumerations/motion';
import type { CoordinateDto, Vector3 } from '#common/records/geometry';
import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { join } from 'node:path';
import { Random } from '../demo/random';
import { HOUR, iso, MINUTE, SECOND } from '../demo/time';
import { writeMotionFile } from './motion-image';
import type { Recording, Signal } from './recording';
import { movedBy, placeAt, planPoses, type Pose } from './walk-poses';

const SAMPLE_RATE = 10;
const BOUNCES_PER_SECOND = 2;
export const FIX_INTERVAL = 10 * MINUTE;
/** The first fix comes this long after the recordings begin. */
export const FIRST_FIX_DELAY = 5 * MINUTE;

const sensors = {
  ACC: { samplesPerSector: 166, noise: 0.01, seed: 1, header: { sensorRange: 2 } },
  MAG: { samplesPerSector: 83, noise: 0.004, seed: 2, header: { isFullResolution: true } },
};

export interface WalkOptions {
  /** Default 26. The offset fits want some six hours, and the application offers nothing under a day. */
  hours?: number;
  /** Milliseconds since 1970. */
  start?: number;
  origin?: CoordinateDto;
  collarId?: number;
  seed?: number;
}

/** A collared animal's walk whose true path is known, with the two recordings that its collar makes of it. */
export class SimulatedWalk {
  /** What the sensors add to their readings, in decoded axis order: up, forward, right. */
  readonly accOffset: Vector3 = [0.08, -0.05, 0.11];
  readonly magOffset: Vector3 = [-0.12, 0.2, 0.07];
  readonly start: number;
  readonly end: number;
  readonly collarId: number;
  private readonly seed: number;
  private readonly poses: Pose[];
  private lastPose = 0;

  constructor(options: WalkOptions = {}) {
    const { hours = 26, origin = { latitude: 49, longitude: 13.4 } } = options;
    this.start = options.start ?? Date.UTC(2025, 4, 1) - FIRST_FIX_DELAY;
    this.end = this.start + hours * HOUR;
    this.collarId = options.collarId ?? 41001;
    this.seed = options.seed ?? 1;
    this.poses = planPoses(this.start, this.end, origin, new Random(this.seed));
  }

  /** Where the animal really was; `time` is milliseconds since 1970. */
  positionAt(time: number): CoordinateDto {
    return placeAt(this.poseAt(time), time);
  }

  /** A fix every ten minutes. `noise` is its standard deviation in metres, east and north each. */
  fixes(noise = 0): DrPositionDto[] {
    const random = new Random(this.seed + 1);
    const fixes: DrPositionDto[] = [];
    for (let time = this.start + FIRST_FIX_DELAY; time < this.end - MINUTE; time += FIX_INTERVAL) {
      const place = movedBy(this.positionAt(time), noise * random.normal(), noise * random.normal());
      fixes.push({ ...place, acquisitionTime: iso(time) });
    }
    return fixes;
  }

  recording(dataType: MotionDataType): Recording {
    const { noise, seed, header } = sensors[dataType];
    const signal: Signal = (time, sample) => {
      // Seeded by the sample, so that a sector reads the same whenever it is read.
      const random = new Random(Math.imul(2 * sample + seed, 0x9e3779b1));
      const [a, b, c] = dataType === 'ACC' ? this.acceleration(time) : this.field(time);
      return [a + random.between(-noise, noise), b + random.between(-noise, noise), c + random.between(-noise, noise)];
    };
    const { numberOfSectors: sectors } = this.file(dataType);
    return { dataType, runs: [{ ...header, start: this.start, sampleRate: SAMPLE_RATE, sectors, signal }] };
  }

  /** What is known of a recording's file without making it. */
  file(dataType: MotionDataType) {
    const sectorDuration = (sensors[dataType].samplesPerSector * SECOND) / SAMPLE_RATE;
    const numberOfSectors = Math.ceil((this.end - this.start) / sectorDuration);
    const stamp = iso(this.end).replace(/\D/g, '').slice(0, 14);
    return {
      name: `${dataType}_Collar${this.collarId}_${stamp}.binv2`,
      collarId: this.collarId,
      dataType,
      numberOfSectors,
      firstTimestamp: this.start,
      latestSectorTime: this.start + (numberOfSectors - 1) * sectorDuration,
    };
  }

  /** Writes both motion files, and answers the session that each holds. */
  async write(folder: string): Promise<{ accSession: MotionSessionDto; magSession: MotionSessionDto }> {
    return { accSession: await this.writeFile(folder, 'ACC'), magSession: await this.writeFile(folder, 'MAG') };
  }

  private async writeFile(folder: string, dataType: MotionDataType): Promise<MotionSessionDto> {
    const { name, collarId, numberOfSectors, latestSectorTime } = this.file(dataType);
    const { filePath, format } = await writeMotionFile(join(folder, name), this.recording(dataType), collarId);
    return {
      binFilePath: filePath,
      binFormat: format,
      collarId,
      dataType,
      startSector: 0,
      endSector: numberOfSectors - 1,
      startDate: iso(this.start),
      endDate: iso(latestSectorTime),
      sampleRate: SAMPLE_RATE,
      ...sensors[dataType].header,
    };
  }

  /** Stored as x, y, z; the decoder exchanges the first two. */
  private acceleration(time: number): Vector3 {
    const { up, bounce } = this.poseAt(time);
    const load = 1 + bounce * Math.sin((2 * Math.PI * BOUNCES_PER_SECOND * (time - this.start)) / SECOND);
    return [up[0] * load + this.accOffset[1], up[1] * load + this.accOffset[0], up[2] * load + this.accOffset[2]];
  }

  /** Stored as y, x, z, and decoded as stored. */
  private field(time: number): Vector3 {
    const { field } = this.poseAt(time);
    return [field[1] + this.magOffset[0], field[0] + this.magOffset[1], field[2] + this.magOffset[2]];
  }

  /** Callers mostly ask in time order, so the search starts where the last one ended. */
  private poseAt(time: number): Pose {
    const { poses } = this;
    while (this.lastPose > 0 && poses[this.lastPose].start > time) this.lastPose--;
    while (this.lastPose < poses.length - 1 && poses[this.lastPose + 1].start <= time) this.lastPose++;
    return poses[this.lastPose];
  }
}
