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
  expect(() => check(['animalGroup', { id: 1, membersIds: [1, '2'] }])).toThrow('invalid input');
  expect(home.log()).toContain('item.update refused: item.membersIds[1]');

  const item = {
    id: 1,
    name: null,
    animalSex: 'NEWLY_INVENTED',
    extra: [],
    lastPosition: { latitude: 48.9, longitude: 13.4 },
    schedules: [{ scheduleType: 'GPS', rules: [{ startTime: '2026-01-01' }] }],
    virtualFenceConstructionRules: [{ fencePoints: [] }],
    requestedShares: [{}],
    deployments: [{ id: 1 }],
  };
  expect(check(['collar', item, null])).toEqual(['collar', item, undefined]);
  const template = { id: '1', schedule: item.schedules[0] };
  expect(argumentCheck('command.editScheduleTemplate')([template])).toEqual([template]);
});
