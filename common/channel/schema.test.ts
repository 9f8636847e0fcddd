/*
 * Checks the channel schemas at run time, for names, order and fresh tables, and at compile time,
 * for the types derived from them. The first test runs on both schemas; the others use the
 * application's, one comparing it with the shared one.
 */
import { expect, expectTypeOf, test } from 'vitest';
import type { ShareDto } from '../records/items/share';
import type { ChannelHandler, DesktopBridge } from './api';
import { sharedApi, tarvolaApi } from './schema';

/**
 * A name that occurs under several keys, such as get, stays in the list once per key, so the
 * comparison below notices if one is lost.
 */
const names = (tables: Record<string, object>) => Object.values(tables).flatMap((table) => Object.keys(table));

test.each([
  { name: 'application', api: tarvolaApi },
  { name: 'shared', api: sharedApi },
])('the $name schema is complete, and only its events begin with "on"', ({ api }) => {
  const [requests, events] = [names(api.It.invoke()), api.On.all()];
  expect(requests.filter((name) => name.startsWith('on'))).toEqual([]);
  expect(events.filter((name) => !name.startsWith('on'))).toEqual([]);
  // Sorted because schema() has a key order of its own and mixes events in among the requests. A
  // key left out of that order would show here as missing names.
  expect(names(api.It.schema()).toSorted()).toEqual([...requests, ...events].toSorted());
});

test('a key lists its requests and then its events, the shared ones first', () => {
  const [requests, events] = [tarvolaApi.Invoke.app(), tarvolaApi.On.app()];
  const [sharedRequests, sharedEvents] = [sharedApi.Invoke.app(), sharedApi.On.app()];
  expect(Object.keys(tarvolaApi.It.schema().app)).toEqual([...requests, ...events]);
  // Holds as long as the application's tables spread the shared ones before adding their own
  // entries.
  expect(requests.slice(0, sharedRequests.length)).toEqual(sharedRequests);
  expect(events.slice(0, sharedEvents.length)).toEqual(sharedEvents);
});

test('filling a table leaves the next one empty', () => {
  tarvolaApi.It.schema().share.get = () => [];
  tarvolaApi.It.invoke().share.get = () => [];
  // An entry is null until filled, so null proves that this table is a new one.
  expect(tarvolaApi.It.schema().share.get).toBeNull();
  expect(tarvolaApi.It.invoke().share.get).toBeNull();
});

test('handlers and the bridge are held to the declaration', () => {
  type Handler = ChannelHandler<'share', 'get'>;
  // A handler may answer with a promise or the plain value, but its parameters must accept the
  // declared ones.
  expectTypeOf<(target: string, id: number) => Promise<ShareDto[]>>().toExtend<Handler>();
  expectTypeOf<(target: string, id: string) => ShareDto[]>().not.toExtend<Handler>();
  // Fewer parameters would be allowed; it is the single record instead of a list that rules this
  // out.
  expectTypeOf<() => ShareDto>().not.toExtend<Handler>();
  expectTypeOf<DesktopBridge['share']['get']>().returns.toEqualTypeOf<Promise<ShareDto[]>>();
  expectTypeOf<DesktopBridge['connection']['onRFStickConnect']>()
    .parameter(0)
    .toEqualTypeOf<(sticks: number) => void>();
});
