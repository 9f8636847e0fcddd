import { expect, test } from 'vitest';
import { useTestHome } from '#desktop/support/testing/use-test-home';
import { argumentCheck } from './check-arguments';
import { declaredShapes } from './testing/declared-shapes';

const home = useTestHome();

test('shapes.json follows the channel types (after a change, run this file with --update)', async () => {
  const section = (entries: object) =>
    Object.entries(entries)
      .map(([name, fields]) => `    "${name}": ${JSON.stringify(fields)}`)
      .join(',\n');
  const { channels, records } = declaredShapes();
  const text = `{\n  "channels": {\n${section(channels)}\n  },\n  "records": {\n${section(records)}\n  }\n}\n`;
  await expect(text).toMatchFileSnapshot('./shapes.json');
});

test('a refusal is logged with the member at fault, and what the cloud may add or leave out passes', () => {
  const check = argumentCheck('item.update');
  expect(() => check(['animal', { id: 1, requestedShares: [{ deviceId: 1 }, { deviceId: '1' }] }])).toThrow(
    'invalid input',
  );
  expect(home.log()).toContain('item.update refused: item.requestedShares[1].deviceId');

  const item = {
    id: 1,
    name: null,
    animalSex: 'NEWLY_INVENTED',
    extra: [],
    lastPosition: { latitude: 48.9, longitude: 13.4 },
    schedules: [{ scheduleType: 'GPS', rules: [{ startTime: '2026-01-01' }] }],
    virtualFenceConstructionRules: [{ fencePoints: [] }],
  };
  expect(check(['collar', item, null])).toEqual(['collar', item, undefined]);
});
