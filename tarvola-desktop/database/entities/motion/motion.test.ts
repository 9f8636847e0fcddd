/*
 * Writes motion dtos to the database, reads them back and compares. The first test builds a chain
 * of file, session, calibration and steps, then updates the calibration, so each statement relies
 * on the rows and ids of those before it. The second sends a segment's binary series through the
 * table.
 */
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { DrRefineStepDto } from '#common/records/motion/calibration';
import type { DrSegmentDto } from '#common/records/motion/segment';
import { LibService } from '../../lib.service';
import { InsertQuery } from '../../queries/insert.query';
import { SelectQuery } from '../../queries/select.query';
import { UpdateQuery } from '../../queries/update.query';
import { hour } from '../../testing/seed';
import { describeOnBoth } from '../../testing/use-database';
import { DrCalibrationEntity } from './dr-calibration.entity';
import { DrDataEntity } from './dr-data.entity';
import { DrRefineStepEntity } from './dr-refine-step.entity';
import { MotionBinEntity } from './motion-bin.entity';
import { MotionSessionEntity } from './motion-session.entity';

const span = { collarId: 7, startDate: hour(0), endDate: hour(2) };
const sizes = { readTime: 0, numberOfSectors: 9, numberOfBlocks: 1, latestSectorTime: 0 };

/**
 * The value is a switch, which has to come back as 1. Only time and size tell two steps apart.
 */
const step = (time: number, size: number): DrRefineStepDto => ({
  calibrationId: 1,
  key: 'optimize.velocitor.step.size',
  step: size,
  value: true,
  result: { cost: 2, deltaCost: 0.5, timestamp: time, duration: 3 },
  didImprove: false,
});

describeOnBoth('motion tables', (home) => {
  test('a calibration comes back with its sessions, steps and results, in full and in summary', async () => {
    await InsertQuery.do(
      new MotionBinEntity({ name: 'a.bin', collarId: 7, dataType: 'ACC', format: 'MOTION', isV2: false, ...sizes }),
    );
    const session = new MotionSessionEntity({
      id: 0,
      ...span,
      startSector: 0,
      endSector: 8,
      sampleRate: 32,
      binFilePath: 'C:\\old\\a.bin',
    });
    await InsertQuery.do(session);
    // The folder changes between the insert and the read, so the expected path can only come from
    // the current setting and the bare file name.
    await LibService.setMotionBinPath(join(home.folder, 'moved'));
    // The session was built with id 0, so the id used here is the one that the insert assigned.
    const accSession = (await SelectQuery.dto.oneById(MotionSessionEntity, session.id))!;
    expect(accSession).toMatchObject({ id: 1, collarId: 7, binFilePath: join(home.folder, 'moved', 'a.bin') });

    const summary = { angle: 1, cost: 2, gpsDistance: 3, pathDistance: 4 };
    // NaN has no JSON form and would come back as null from plain JSON text.
    const optimize = { ...summary, costs: Float64Array.of(0.1, NaN), gpsDistances: Float32Array.of(0.1) };
    const kept = { ...span, accSession, magSession: accSession, numberOfPositions: 3, config: { a: 1 }, optimize };
    await InsertQuery.do(DrCalibrationEntity.fromDto({ ...kept, cost2: 5, correctionConfig: {}, locals: [] }));
    // Inserted with the later step first, while the expected list is oldest first.
    await InsertQuery.do([step(2000, -0.008), step(1000, 0.008)].map(DrRefineStepEntity.fromDto));
    await UpdateQuery.instanceById(
      DrCalibrationEntity.fromDto({ id: 1, cost: 9, locals: null, creationDate: hour(5) }),
    );

    const row = (await SelectQuery.one(DrCalibrationEntity))!;
    const refineSteps = [step(1000, 0.008), step(2000, -0.008)].map((one) => ({ ...one, value: 1, useCost2: false }));
    // The tries at 0.008 and -0.008 without improvement finish the first key. The next key is
    // open, so 1 of 21 keys counts: 4.76 percent, rounded to 5.
    const full = { ...kept, id: 1, cost: 9, creationDate: hour(5), dataCount: 0, refineSteps, refineProgress: 5 };
    expect(await row.toDto()).toEqual(full);
    expect(await row.toDto(true)).toEqual({ ...full, config: undefined, optimize: summary });
  });

  test('a segment comes back bit for bit', async () => {
    // The subarray starts eight bytes into its buffer, so storing the whole buffer would bring the
    // leading 0 back. The value 1e12 + 0.25 would lose its fraction in 32 bits.
    const segment: DrSegmentDto = {
      time: Float64Array.of(0, 1e12 + 0.25, 2e12).subarray(1),
      pathVector: [Float64Array.of(-0, Math.PI), Float64Array.of(NaN, 1)],
      distance: Float32Array.of(0.1, 0.2),
      dataCount: Int32Array.of(-1, 2 ** 31 - 1),
      stats: { roll: { average: Float32Array.of(1, 2), delta: Float32Array.of(3, 4) } },
      cost: 0.3,
      startPosition: { latitude: 52.12345, longitude: 13, acquisitionTime: hour(0) },
      endPosition: { latitude: 53, longitude: -13.5, acquisitionTime: hour(1) },
    };
    await InsertQuery.do(DrDataEntity.fromDto(segment, 1));
    // Strict equality also rejects keys that hold undefined, so stats may contain roll and nothing
    // else.
    expect(await SelectQuery.dto.all(DrDataEntity)).toStrictEqual([segment]);
  });
});
