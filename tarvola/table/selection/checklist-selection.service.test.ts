/*
 * Checks how the checklist reports a row that applies to just some of the edited items.
 */
import { expect, test } from 'vitest';
import { ChecklistSelectionService } from './checklist-selection.service';

test('a partly selected row is first removed, then added for all', () => {
  const list = new ChecklistSelectionService();
  const changes = () => [list.getDeleted(), list.getAdded(), list.isChecklistUpdated()];
  // Row 2 starts in both sets; the first toggle takes it out of both, the second puts it back as
  // selected but no longer indeterminate.
  list.updateSelection([1, 2], [2]);
  expect(changes()).toEqual([[], [], false]);
  list.toggleCheckbox(2);
  expect(changes()).toEqual([[2], [], true]);
  list.toggleCheckbox(2);
  expect(changes()).toEqual([[], [2], true]);
});
