import { expect, expectTypeOf, test } from 'vitest';
import type { ShareDto } from '../records/items/share';
import type { ChannelHandler, DesktopBridge } from './api';
import { sharedApi, tarvolaApi } from './schema';

const names = (tables: Record<string, object>) => Object.values(tables).flatMap((table) => Object.keys(table));

test.each([
  { name: 'application', api: tarvolaApi, keys: 21, requests: 200, events: 23 },
  { name: 'shared', api: sharedApi, keys: 8, requests: 89, events: 19 },
])('the $name schema is complete, and only its events begin with "on"', ({ api, keys, requests, events }) => {
  expect(api.Invoke.key()).toHaveLength(keys);
  expect(names(api.It.invoke()).filter((name) => !name.startsWith('on'))).toHaveLength(requests);
  expect(api.On.all().filter((name) => name.startsWith('on'))).toHaveLength(events);
  expect(names(api.It.schema())).toHaveLength(requests + events);
});

test('a key lists its shared channels, then its own, then its events', () => {
  const app = Object.keys(tarvolaApi.It.schema().app);
  expect(app.slice(0, 15)).toEqual(sharedApi.Invoke.app());
  expect(app.slice(25)).toEqual([
    ...sharedApi.On.app(),
    'onSwitchToOffline',
    'onSwitchToOnline',
    'onWorkNotice',
    'onNumbersGiven',
  ]);
  expect(Object.keys(tarvolaApi.It.onApp())).toEqual(app.slice(25));
});

test('filling a table leaves the next one empty', () => {
  tarvolaApi.It.schema().share.get = () => [];
  tarvolaApi.It.invoke().share.get = () => [];
  expect(tarvolaApi.It.schema().share.get).toBeNull();
  expect(tarvolaApi.It.invoke().share.get).toBeNull();
});

test('handlers and the bridge are held to the declaration', () => {
  type Handler = ChannelHandler<'share', 'get'>;
  expectTypeOf<(target: string, id: number) => Promise<ShareDto[]>>().toExtend<Handler>();
  expectTypeOf<(target: string, id: string) => ShareDto[]>().not.toExtend<Handler>();
  expectTypeOf<() => ShareDto>().not.toExtend<Handler>();
  expectTypeOf<DesktopBridge['share']['get']>().returns.toEqualTypeOf<Promise<ShareDto[]>>();
  expectTypeOf<DesktopBridge['connection']['onRFStickConnect']>()
    .parameter(0)
    .toEqualTypeOf<(sticks: number) => void>();
});
