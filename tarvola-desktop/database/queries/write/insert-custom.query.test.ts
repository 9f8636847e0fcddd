/*
 * Stores whole transfer records through the composite inserts and reads them back through the
 * lists and single reads. Each test starts from the sample project and adds collars, drop-offs,
 * animals or deployments of its own. Besides the content, two tests count how often the database
 * is reached, so that a list does not fall back to separate reads for each item.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { CollarDto } from '#common/records/items/device';
import { ItemDao } from '../../dao/item.dao';
import { CollarDownloadEntity } from '../../entities/downloads/collar-download.entity';
import { CollarEntity } from '../../entities/devices/collar.entity';
import { ScheduleSequenceEntity } from '../../entities/schedules/schedule-sequence.entity';
import { VirtualFenceCoordinateEntity } from '../../entities/schedules/virtual-fence-coordinate.entity';
import { LibService } from '../../lib.service';
import { ANN, BO, deployment, device, startProject } from '../../testing/sample-project';
import { describeOnBoth } from '../../testing/use-database';
import { InsertQuery } from '../insert.query';
import { SelectQuery } from '../select.query';
import { InsertCustomQuery } from './insert-custom.query';

/**
 * The longitudes are out of order on purpose: points that come back sorted by value would fail the
 * comparison.
 */
const points = (latitude: number) => [3, 1, 2].map((longitude) => ({ latitude, longitude }));

/**
 * Builds a collar with content in each of its nested lists. Sizes, offsets, latitudes and period
 * lengths all run downwards, so only a stored position can restore their order. Twelve rules lead
 * to positions of two digits, where sorting by text would put 10 before 2.
 */
const fullCollar = (id: number) =>
  ({
    id,
    role: 'OWNER',
    shares: [
      { email: ANN, role: 'OWNER' },
      { email: BO, role: 'READER' },
    ],
    deviceTypeId: 'collarType',
    firmwareVersionId: 'firmware',
    parameterDataList: [{ parameterId: 'beacon', data: '150.5', isUserData: true }],
    notifications: [
      { id, collarId: id, notificationAddressId: 1, notificationAddressValue: ANN, notificationAddressType: 'EMAIL' },
    ],
    schedules: [
      {
        scheduleType: 'CAMERA',
        userDefined: true,
        cameraScheduleRules: [9, 2].map((size) => ({
          cameraScheduleRuleType: 'PICTURE' as const,
          cameraScheduleRuleMainTrigger: 'GPS' as const,
          startTime: '2024-01-01T00:00:00Z',
          endTime: '2025-01-01T00:00:00Z',
          cycleTime: 600,
          onTime: 60,
          size,
        })),
      },
      {
        scheduleType: 'GPS',
        userDefined: true,
        rules: Array.from({ length: 12 }, (_, rank) => ({
          startTime: '2024-01-01',
          endTime: '2030-01-01',
          periodLength: 1440 - rank,
          sequences: [600, 0].map((offset) => ({ offset, duration: rank })),
        })),
      },
    ],
    virtualFenceConstructionRules: [60, 50].map((latitude) => ({
      insidePoint: { latitude, longitude: 0 },
      fencePoints: points(latitude),
    })),
  }) satisfies CollarDto;

describeOnBoth('composite inserts and assembled lists', () => {
  beforeEach(startProject);

  test('a full collar comes back in its order, alone and in the list, and storing it again adds nothing', async () => {
    await InsertQuery.itemDto('collar', fullCollar(12));
    // Storing the same record again must replace its schedules and fences, not double them.
    await InsertQuery.itemDto('collar', fullCollar(12));

    const listed = (await ItemDao.getAll('collar', true)).find(({ id }) => id === 12);
    // The list turns the text '150.5' of the beacon parameter into a number.
    expect(listed).toMatchObject({ ...fullCollar(12), beaconFrequency: 150.5 });
    expect(await ItemDao.get('collar', 12)).toEqual(listed);
    // Twelve rules with two sequences each make 24, and two fences with three points and one
    // inside point each make 8. The camera rules have no sequences.
    expect(await SelectQuery.count.all(ScheduleSequenceEntity)).toBe(24);
    expect(await SelectQuery.count.all(VirtualFenceCoordinateEntity)).toBe(8);

    // Without the second argument the list omits the bulky parts, but the beacon frequency must
    // still be worked out.
    const short = (await ItemDao.getAll('collar')).find(({ id }) => id === 12);
    expect(short?.beaconFrequency).toBe(150.5);
    expect([short?.parameterDataList, short?.schedules, short?.virtualFenceConstructionRules]).toEqual([
      undefined,
      undefined,
      undefined,
    ]);
  });

  test('500 collars take as many statements as one', async () => {
    // Statements fetch `db` from the source when they run, so counting calls of this getter counts
    // the accesses to the database.
    const statements = vi.spyOn(LibService.getSource(), 'db', 'get');
    const countReads = async () => {
      // The first call is a warm-up: whatever is read only once is over before the counter is
      // cleared.
      await SelectQuery.dto.ownCollars();
      statements.mockClear();
      return { collars: (await SelectQuery.dto.ownCollars()).length, reads: statements.mock.calls.length };
    };
    await InsertQuery.itemDto('collar', fullCollar(4));
    // Measured with a single collar as the yardstick. Number 4 is stored again among the 500
    // below, so the total is 500 and not 501.
    const { reads } = await countReads();
    await InsertQuery.itemDtos(
      'collar',
      Array.from({ length: 500 }, (_, index) => fullCollar(index + 1)),
    );
    // Guards the comparison that follows, which would also hold if the spy counted nothing.
    expect(reads).toBeGreaterThan(10);
    expect(await countReads()).toEqual({ collars: 500, reads });
  }, 30_000);

  test('the list of drop-offs gives the records of single reads, and reads nothing for each of them', async () => {
    const statements = vi.spyOn(LibService.getSource(), 'db', 'get');
    const parameterDataList = [{ parameterId: 'firing', data: '1', isUserData: true }];
    const reads: number[] = [];
    for (const id of [5, 6, 7]) {
      await InsertQuery.itemDto('dropOff', device(id, 'OWNER', { deviceTypeId: 'dropOffType', parameterDataList }));
      const single = await ItemDao.get('dropOff', id);
      // Clears what the insert and the single read have counted, so that only the list is
      // measured.
      statements.mockClear();
      expect(await SelectQuery.dto.ownDropOffs()).toContainEqual({ ...single, radioFiring: true });
      reads.push(statements.mock.calls.length);
    }
    // The list was read with one, two and three drop-offs; a single distinct count means that its
    // reads do not grow with them.
    expect(new Set(reads).size).toBe(1);
  });

  test('unknown versions and repeated schedules are dropped; a reader sees no notification rules', async () => {
    const log = vi.spyOn(console, 'log').mockImplementation(() => undefined);
    const { schedules, ...collar } = fullCollar(1);
    // Although `userDefined` is missing, the copy gets the same schedule id as the GPS schedule.
    // The first one is kept, which the stored `userDefined` proves.
    const repeated = { ...schedules[1], userDefined: undefined };
    await InsertQuery.itemDto('collar', {
      ...collar,
      role: 'READER',
      firmwareVersionId: 'gone',
      schedules: [...schedules, repeated],
    });

    expect(log).toHaveBeenCalledWith('skipped 1 duplicate schedules');
    const stored = (await ItemDao.getAll('collar', true)).find(({ id }) => id === 1);
    expect(stored).toMatchObject({ schedules });
    // The version 'gone' is not in the catalogue and is taken out before the device row is stored,
    // so the insert does not fail on it.
    expect([stored?.firmwareVersionId, stored?.notifications]).toEqual([undefined, undefined]);
    expect(await SelectQuery.dto.notificationRulesByDeviceIds([1])).toEqual([]);
  });

  test('a deployment gets placeholders for what the user does not see, and leaves the rest alone', async () => {
    await InsertQuery.itemDto('animal', device(8, 'READER', { name: 'Kira' }));
    // The first deployment names animal 7, which has no rows yet, and the second refers to the
    // missing collar 99. The second gives no name for animal 8, so the stored 'Kira' must survive.
    await InsertQuery.deploymentDtos([
      { ...deployment(1, 7, 1, '2024-01-01'), animalName: 'Freya' },
      deployment(2, 8, 99, '2024-01-01'),
    ]);

    expect(await ItemDao.get('collar', 1)).toMatchObject({ name: 'Device 1', deployments: [{ animalName: 'Freya' }] });
    // Animal 7 has only placeholder rows and no share, so it stays out of the user's list.
    expect(await ItemDao.getAll('animal')).toMatchObject([{ id: 8, name: 'Kira', deployments: [{ collarId: 99 }] }]);
    // The fourth collar is the placeholder for 99; the dashboard leaves it out and shows three.
    expect(await SelectQuery.count.all(CollarEntity)).toBe(4);
    expect(await ItemDao.getDashboardCollars()).toHaveLength(3);
  });

  test('marking uploads keeps how far the download has got', async () => {
    await InsertQuery.do(new CollarDownloadEntity(1, 5));
    // The markers are built with `gtId` 0, but for a stored collar only `doUpload` is overwritten,
    // so collar 1 keeps its 5. Collar 2 has no row yet and gets a new one that starts at 0.
    await InsertCustomQuery.enableUploads([1, 2]);
    await InsertCustomQuery.disableUpload(2);
    expect(await SelectQuery.oneById(CollarDownloadEntity, 1)).toMatchObject({ gtId: 5, doUpload: true });
    expect(await SelectQuery.oneById(CollarDownloadEntity, 2)).toMatchObject({ gtId: 0, doUpload: false });
  });
});
