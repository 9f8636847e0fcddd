/*
 * Checks on both databases that queued uploads keep their order, owner and content through
 * storage, and that download markers give the right point to resume from. Entities are built and
 * inserted as the application does it, then read back through `SelectQuery`. Passing the
 * configuration to `LibService.set` again stands for a restart.
 */
import { beforeEach, expect, test } from 'vitest';
import { SortUtil } from '#desktop/support/sort.util';
import { LibService } from '../../lib.service';
import { InsertQuery } from '../../queries/insert.query';
import { SelectQuery } from '../../queries/select.query';
import { hour, signIn } from '../../testing/seed';
import { describeOnBoth } from '../../testing/use-database';
import { DeploymentDownloadEntity } from '../downloads/deployment-download.entity';
import { AnimalEntity } from '../items/animal.entity';
import { ItemUploadEntity } from './item-upload.entity';
import { ReadCommandUploadEntity } from './read-command-upload.entity';
import { ShareUploadEntity } from './share-upload.entity';
import { WriteCommandUploadEntity } from './write-command-upload.entity';

describeOnBoth('upload queue and download markers', (home) => {
  beforeEach(() => signIn());

  test('fifty changes in a tight loop keep their order, survive a restart and belong to their user', async () => {
    const ids = Array.from({ length: 50 }, (_, id) => id);
    // Multiples of 5 become shares, so 10 of the 50 changes land in another table than the other
    // 40.
    const record = (id: number) =>
      id % 5 ? new ItemUploadEntity('update', 'animal', id, { id }, false) : new ShareUploadEntity('add', 'trap', id);
    // `map` builds the records in id order before any insert is awaited, so the order has to come
    // from their construction and not from which insert ends first.
    await Promise.all(ids.map((id) => InsertQuery.do(record(id))));
    await LibService.set(home.config);

    const queue = [
      ...(await SelectQuery.dto.owns(ItemUploadEntity)),
      ...(await SelectQuery.dto.owns(ShareUploadEntity)),
    ];
    // The items come first in `queue`, so a share with the same `time` as a later item would sort
    // behind it and break the order.
    expect(SortUtil.asc(queue, 'time').map(({ id }) => id)).toEqual(ids);
    expect(queue[1]).toMatchObject({ channel: 'update', target: AnimalEntity, dto: { id: 1 }, queryFlag: false });
    await signIn('bob@example.org');
    expect(await SelectQuery.owns(ItemUploadEntity)).toEqual([]);
  });

  test('changes follow those that wait already, although the clock has been set back since', async () => {
    // 7,200,000 ms are two hours: this change was queued while the clock ran that far ahead.
    const early = Object.assign(WriteCommandUploadEntity.fromVirtualFence(4), { time: Date.now() + 7_200_000 });
    await InsertQuery.do(early);
    await LibService.set(home.config);
    expect(new ItemUploadEntity('update', 'trap', 1).time).toBeGreaterThan(early.time);
    // `time` orders the queue and may run ahead of the clock, whereas `sendToDeviceTime` has to
    // stay the real moment of the write.
    const { time, dto } = WriteCommandUploadEntity.fromVirtualFence(4).toDto();
    expect(time).toBeGreaterThan(early.time);
    expect(Date.parse(dto.sendToDeviceTime ?? ''), 'the moment of the write').toBeLessThan(early.time);
  });

  test('read-outs with the same device time are both kept, and count as read through a terminal', async () => {
    const time = Date.parse(hour(0));
    const reads = [1, 2].map((deviceId) => new ReadCommandUploadEntity({ deviceId }, [], 'COLLAR', time));
    // Before storage the origin that was passed in still counts; the reloaded rows below have no
    // schedules and so answer 'TERMINAL'.
    expect(reads[0].toDto().dto.originCode).toBe('COLLAR');
    await InsertQuery.do(reads);

    expect(SortUtil.asc(await SelectQuery.dto.all(ReadCommandUploadEntity), 'time')).toMatchObject([
      { dto: { idDevice: 1, originCode: 'TERMINAL', readoutCommand: true, sendToDeviceTime: hour(0) } },
      { dto: { idDevice: 2, deviceClassWithOwnIdPool: 'COLLAR', sendToDeviceTime: hour(0) } },
    ]);
  });

  test('a cleared fence is reported as an empty list', async () => {
    await InsertQuery.do(WriteCommandUploadEntity.fromVirtualFence(4));
    const entry = await SelectQuery.dto.one(WriteCommandUploadEntity);
    expect(entry?.dto).toMatchObject({ virtualFenceConstructionRules: [], readoutCommand: false });
    expect(entry?.dto).not.toHaveProperty('schedules');
  });

  test('a deployment resumes from the furthest marker that covers its whole span', async () => {
    const span = (startDate: number, endDate?: number) => ({ collarId: 1, startDate, endDate });
    await InsertQuery.orSync([
      new DeploymentDownloadEntity(span(10, 50), 25),
      new DeploymentDownloadEntity(span(20), 10),
    ]);
    // The first two start at 20: up to 50 both markers cover the span and 25 wins, up to 51 just
    // the open one does. From 30 without an end it is again the open one. Nothing covers 15
    // without an end, or 9 to 12, so these start at 0.
    const spans = [span(20, 50), span(20, 51), span(30), span(15), span(9, 12)];
    expect(await Promise.all(spans.map(SelectQuery.gtId))).toEqual([25, 10, 10, 0, 0]);
  });
});
