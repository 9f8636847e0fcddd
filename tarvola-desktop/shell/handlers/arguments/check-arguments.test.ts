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

test('a refusal is logged with the member at fault, and what the cloud may add passes', () => {
  const check = argumentCheck('item.update');
  expect(() => check(['animal', { id: 1, shares: [{ email: 'a' }, { email: 5 }] }])).toThrow('invalid input');
  expect(home.log()).toContain('item.update refused: item.shares[1].email');

  const item = { id: 1, name: null, networkStatus: 'NEWLY_INVENTED', extra: [] };
  expect(check(['collar', item, null])).toEqual(['collar', item, undefined]);
});
