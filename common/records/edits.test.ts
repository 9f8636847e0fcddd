import { describe, expect, test } from 'vitest';
import {
  applyEdit,
  differingFields,
  editOf,
  enteredFor,
  isUnchanged,
  lackingIn,
  remainderOf,
  saidBy,
  sharedPart,
  withEdit,
} from './edits';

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

describe('of what users have entered', () => {
  const animal = { id: 1, name: 'Freya', animalSex: 'UNKNOWN', description: '', startLatitude: 60, role: 'OWNER' };

  test.each([
    ['a new record says all but what is empty', enteredFor(animal), { name: 'Freya', startLatitude: 60 }],
    [
      'others share all but the notes and the colour',
      sharedPart({ name: 'Mine', label: 'shy', colorRgbCode: '#123456' }),
      { name: 'Mine' },
    ],
    [
      'an emptied field leaves the record, and members come and go',
      withEdit(
        { name: 'Pack', description: 'old', membersIds: [1, 2] },
        { description: null, addedMembers: [3], removedMembers: [1] },
      ),
      { name: 'Pack', description: undefined, membersIds: [2, 3] },
    ],
    [
      'a record can say something else, but not another time of the same day',
      differingFields(deployment, { endDate: '2026-03-31', weight: 71, comment: null }),
      ['weight'],
    ],
    [
      "a reader's record says only a part, and of an end all or nothing",
      saidBy({ name: 'Mine', endDate: '2026-01-01' }, { name: 'Mine', endDate: '2026-01-01', endType: 'REMOVED' }),
      { name: 'Mine' },
    ],
    [
      "a colleague's record lacks what is empty in it, and of a place both or nothing",
      lackingIn(
        { name: 'Nova', startLatitude: 60 },
        { name: 'Nova II', weight: 41.5, startLatitude: 61, startLongitude: 15 },
      ),
      { weight: 41.5 },
    ],
    [
      'a newer edit outdates the same fields of an older one, but not the notes',
      remainderOf(
        { name: 'Mine', label: 'limps', description: '', addedMembers: [1, 2], removedMembers: [3] },
        { name: null, label: 'theirs', addedMembers: [3], removedMembers: [1] },
      ),
      { label: 'limps', description: '', addedMembers: [2] },
    ],
  ])('%s', (_title, actual, expected) => expect(actual).toEqual(expected));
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
