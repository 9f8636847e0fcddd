/*
 * Tests what the map shows and what it fetches for that, with a fake shell in place of the real
 * one. Most of the tests use setUpMap, whose show sets the parameters, waits and returns the shown
 * tracks, while fetched tells which ids the shell was asked for. The others check how event
 * queries are cleaned up and what is left on screen after a failed load.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { EventRequestDto } from '#common/records/events/event-request';
import { settle, type } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { EventRestService } from '../events/event-rest.service';
import { type EventQuery, EventService } from '../events/event.service';
import { ItemService } from '../item/item.service';
import { answer, idsOf, refuse, setUpItems } from '../testing/item-test-bed';
import { PositionService } from './position.service';

function setUpMap() {
  const shell = fakeDesktopBridge({
    item: { update: (_kind, item, _removeAccess, edit) => (edit?.colorRgbCode === 'refused' ? refuse('busy') : item) },
    mapPosition: {
      // lastX doubles here as the id that has no track: deviceIds [1, 2] with lastX 2 bring back a
      // track for 1 alone.
      getByCollar: ({ deviceIds = [], lastX }) =>
        deviceIds.filter((id) => id !== lastX).map((id) => ({ id, positions: [] })),
    },
  });
  setUpItems({ collar: [{ id: 1 }] });
  const positions = TestBed.inject(PositionService);
  const show = async (ids: number[], request: EventRequestDto = {}) => {
    positions.mapPositionsParams.set({ itemType: 'collar', ids, request });
    await settle();
    return positions.mapPositions.value();
  };
  return {
    positions,
    show,
    // There is one entry for each call, so a test can see how the ids were split; flat() gives
    // just their order.
    fetched: () => shell.callsTo('mapPosition', 'getByCollar').map(([request]) => request.deviceIds),
  };
}

test('the map fetches only what is missing or older than ten minutes', async () => {
  const { show, fetched } = setUpMap();
  // Only Date is faked, because the age of a cache entry is measured with Date.now(). Timers run
  // on as usual.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  await show([1]);
  expect(idsOf(await show([2, 1]))).toEqual([2, 1]);
  // Up to here 1 and 2 were fetched once each, as the second show lacked only 2. Eleven minutes
  // exceed the ten that an entry lasts, so both are fetched again.
  vi.setSystemTime(Date.now() + 11 * 60_000);
  await show([1, 2]);
  expect(fetched().flat()).toEqual([1, 2, 1, 2]);
});

// A part is meant for 5000 positions. Without lastX each item gets a part of its own, with 2500
// two items fit (5000 / 2500), and with 50 a hundred would, so all three go together.
test.each([
  { request: {}, parts: [[1], [2], [3]] },
  { request: { lastX: 2500 }, parts: [[1, 2], [3]] },
  { request: { lastX: 50 }, parts: [[1, 2, 3]] },
])('the tracks for $request come from the shell as $parts', async ({ request, parts }) => {
  const { show, fetched } = setUpMap();
  expect(idsOf(await show([1, 2, 3], request))).toEqual([1, 2, 3]);
  expect(fetched()).toEqual(parts);
});

test('a list from an earlier filter is not shown when the new filter finds nothing', async () => {
  const { show } = setUpMap();
  await show([1, 2]);
  // The entries from the first show belong to the request {} and do not count for this one. Both
  // ids are fetched again, and 2, which gets no answer, must not fall back on its old track.
  expect(idsOf(await show([1, 2], { lastX: 2 }))).toEqual([1]);
});

test('positions that come again unchanged stay the same object, by which a playback knows them', async () => {
  const { positions, show, fetched } = setUpMap();
  const shown = await show([1, 2]);
  // This empties the cache and so forces a second fetch. The same array survives because equal
  // data does not replace the value.
  positions.forgetEvents();
  expect(await show([1, 2])).toBe(shown);
  expect(fetched().flat()).toEqual([1, 2, 1, 2]);
  expect(await show([2])).not.toBe(shown);
});

test('a new colour or name shows on the track without a fetch once it is stored, and stays', async () => {
  const { positions, show, fetched } = setUpMap();
  await show([1]);
  // The refused colour comes second, so the track must still have the stored one after it.
  for (const color of ['#00ff00', 'refused']) {
    TestBed.inject(ItemService).updateColor('collar', color, 1);
    await settle();
    expect(positions.mapPositions.value()[0].color).toBe('#00ff00');
  }
  TestBed.inject(ItemService).editDevice('collar', { id: 1 });
  await settle();
  await type('input', 'Lynx');
  await answer('Apply');
  expect(positions.mapPositions.value()[0].name).toBe('Lynx');
  expect((await show([1]))[0]).toMatchObject({ name: 'Lynx', color: '#00ff00' });
  // The last show is answered from the cache, which was given the new name and colour as well.
  expect(fetched()).toHaveLength(1);
});

test('an event query drops empty ids and numbers the rows that have no number', async () => {
  const rows = [{ idDevice: 12, idData: 7 }, { idDevice: 12 }, { idDevice: 12, idData: 0 }];
  const shell = fakeDesktopBridge({ event: { getByCollar: () => rows } });
  setUpItems();
  const events = TestBed.inject(EventRestService);
  // Nothing is left once 0 and null are dropped, so the answer is empty and the shell is not
  // called, as the list of calls below confirms.
  expect(await firstValueFrom(events.getByCollar('Trap', [0, null], {}))).toEqual([]);
  const answer = await firstValueFrom(events.getByCollar('Trap', [0, 12], { animalIds: [3], lastX: undefined }));
  // An idData of 0 counts as no number. The second and third rows therefore get 0 and 1, and 7
  // stays.
  expect(answer.map((row) => row.idData)).toEqual([7, 0, 1]);
  // The strict comparison would also notice a lastX handed on as undefined. The animalIds must not
  // get into a request for collars.
  expect(shell.calls).toStrictEqual([['event.getByCollar', 'Trap', { deviceIds: [12] }]]);
});

test('a colour given while the positions load outlasts their answer', async () => {
  const { positions, show } = setUpMap();
  const colored = [{ id: 1, color: '#ff0000', positions: [] }];
  // The answer is held back so that the new colour can be given while the load is still under way.
  const late = Promise.withResolvers<typeof colored>();
  const shell = fakeDesktopBridge({ mapPosition: { getByCollar: () => late.promise } });
  await show([1]);
  shell.serve({ mapPosition: { getByCollar: () => [{ ...colored[0], color: '#00ff00' }] } });
  positions.relabel('collar', 1, { color: '#00ff00' });
  late.resolve(colored);
  await settle();
  expect(positions.mapPositions.value()[0].color).toBe('#00ff00');
  // relabel put a new map in place of the cache, so the late answer with '#ff0000' went into the
  // old one and cannot turn up here.
  expect((await show([1]))[0].color).toBe('#00ff00');
});

test('after a failed load the rows stay if they are what was asked for, and go if something else was', async () => {
  const shell = fakeDesktopBridge({ event: { countByCollar: () => 8 } });
  setUpItems();
  const { eventCount, eventCountParams } = TestBed.inject(EventService);
  const count = async (query: Partial<EventQuery>) => {
    eventCountParams.set({ type: 'Activity', itemType: 'collar', ids: [1], request: {}, ...query });
    expect(eventCount.isLoading()).toBe(true);
    await settle();
    return [eventCount.value(), eventCount.isLoading()];
  };
  expect(await count({})).toEqual([8, false]);
  shell.serve({ event: { countByCollar: () => refuse('busy') } });
  // Only the version differs, so the 8 still answers the question although the reload failed. With
  // other ids, as in the next call, it would be wrong and gives way to 0.
  expect(await count({ version: 1 })).toEqual([8, false]);
  expect(await count({ ids: [2] })).toEqual([0, false]);
});
