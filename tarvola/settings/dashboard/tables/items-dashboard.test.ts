/*
 * Checks the export form of the reception column, which differs from what its cell shows.
 */
import { expect, test } from 'vitest';
import { csvLines } from '#web/table/export/csv-text';
import { receptionAgeColumn } from './items-dashboard';

// Three lines are expected: an empty first one, the time of row 1, and an empty last one for row
// 2, which has no reception.
test('a file holds the time of the last reception, not its age', () => {
  const rows = [{ id: 1, lastReception: '2024-05-03T10:00:00Z' }, { id: 2 }];
  expect(csvLines(rows, [receptionAgeColumn], ',')).toBe('\n2024-05-03 10:00:00\n');
});
