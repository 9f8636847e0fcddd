import { expect, test } from 'vitest';
import { applyEdit, editOf, isUnchanged, remainderOf } from './edits';

const deployment = { id: 1, startDate: '2026-01-01T00:00:00.000Z', endDate: '2026-03-31T23:59:59.999Z', weight: 70 };

test.each([
  ['the same day at another time', deployment, { endDate: '2026-03-31T00:00:00.000Z', comment: '' }, {}],
  ['a reopened deployment', deployment, { endDate: undefined, weight: undefined }, { endDate: null, weight: null }],
  [
    'a latitude of zero',
    { startLatitude: 1, startLongitude: 2 },
    { startLatitude: 0 },
    { startLatitude: 0, startLongitude: 2 },
  ],
  ['what users do not edit', { id: 1, role: 'OWNER' }, { id: 1, role: 'READER' }, {}],
  ['members', { membersIds: [1, 2] }, { membersIds: [2, 3] }, { addedMembers: [3], removedMembers: [1] }],
])('the edit of %s', (_title, shown, edited, expected) => {
  const edit = editOf(shown, edited);
  expect(edit).toMatchObject(expected);
  expect(isUnchanged(edit)).toBe(isUnchanged(expected));
});

test('an edit leaves alone what others have changed or emptied, and sends nothing that the page does not know', () => {
  const page = { id: 1, name: 'Old', label: 'limps', colorRgbCode: '#drawn', role: 'OWNER', membersIds: [1, 2] };
  const cloud = { id: 1, name: 'Hers', description: 'hers', role: 'OWNER', schedules: [], membersIds: [2, 3] };
  expect(applyEdit<object>(page, { name: 'Mine', removedMembers: [2] }, cloud)).toEqual({
    id: 1,
    name: 'Mine',
    description: 'hers',
    colorRgbCode: '#drawn',
    role: 'OWNER',
    membersIds: [3],
  });
});

test("what others have changed later is left out of an edit, but not one's own notes", () => {
  const older = { name: 'Mine', label: 'limps', description: '', addedMembers: [1, 2], removedMembers: [3] };
  const newer = { name: null, label: 'theirs', addedMembers: [3], removedMembers: [1] };
  expect(remainderOf(older, newer)).toEqual({ label: 'limps', description: '', addedMembers: [2] });
});
