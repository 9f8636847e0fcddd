/*
 * Replays click sequences on both gesture controllers with a real TableSelectionService and
 * compares the state after each click. The checkbox helper toggles the clicked id first and then
 * applies the ranges that the controller returns, while the highlight controller writes to the
 * service itself.
 */
import { expect, test } from 'vitest';
import { MultiHighlightController } from './multi-highlight-controller';
import { RangeSelectionController } from './range-selection-controller';
import { TableSelectionService } from './table-selection.service';

const order = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10];

test('Shift-clicks on checkboxes tick and untick ranges', () => {
  const service = new TableSelectionService<number>();
  const controller = new RangeSelectionController<number>();
  const click = (id: number, shiftKey: boolean) => {
    service.toggleCheckbox(id);
    const change = controller.handleToggle(id, shiftKey, service.isSelected(id), order, service.selectionSignal());
    service.selectMultiple(change.toSelect);
    service.deselectMultiple(change.toDeselect);
    return service.selectionSignal().toSorted().join('');
  };
  expect([click(3, false), service.singleSelectionSignal()]).toEqual(['3', 3]);
  // Ticking 7 and then 1 grows the selection from 3 to 3–7 and 1–7. Unticking 5 sets the
  // deselection anchor, so unticking 2 clears 2–5. The plain click on 9 adds just itself.
  expect([click(7, true), click(1, true), click(5, true), click(2, true), click(9, false)]).toEqual([
    '34567',
    '1234567',
    '123467',
    '167',
    '1679',
  ]);
  expect(service.hasSingle()).toBe(false);
});

test('Shift and Ctrl clicks build a highlight', () => {
  const service = new TableSelectionService<number | string, number>();
  const controller = new MultiHighlightController(service);
  const click = (row: number, key?: 'shift' | 'ctrl') => {
    controller.handleClick(row, { shiftKey: key === 'shift', ctrlKey: key === 'ctrl', metaKey: false }, order);
    return service.highlightedRows().join('');
  };
  // Ctrl on 7 removes it and anchors deselection there, so Shift on 8 removes 7–8 and Shift on 5
  // removes 5–7, which leaves 9.
  expect([click(5), click(9, 'shift'), click(7, 'ctrl'), click(8, 'shift'), click(5, 'shift')]).toEqual([
    '5',
    '56789',
    '5689',
    '569',
    '9',
  ]);
});
