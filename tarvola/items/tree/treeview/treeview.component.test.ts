/*
 * Runs the tree with five collars and one animal against a fake bridge, and checks what searching,
 * ticking, filtering and focusing do to the shared selection and the map. The tests act on the
 * rendered page through `showTree` and `tick`, then read the result from the services or the
 * screen.
 */
import { TestBed } from '@angular/core/testing';
import { expect, onTestFinished, test } from 'vitest';
import { checkLocalStorageVersion } from '#web/core/storage/storage-version';
import { MapService } from '#web/map/library/map.service';
import { click, find, render, settle, texts, type } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { expandTreeviewSelectAll } from '#web/tours/tour-actions';
import { PositionService } from '../../positions/position.service';
import { setUpItems } from '../../testing/item-test-bed';
import { TreeSelectionService } from '../tree-selection.service';
import { TreeviewComponent } from './treeview.component';

async function showTree() {
  const all = { id: 1, name: 'All', filter: {}, defaultFilter: true };
  // Filter 2 lists only Ash (100) and Birch (101), so the other three collars are hidden while it
  // is active.
  fakeDesktopBridge({
    storedFilter: { get: () => [all, { id: 2, name: 'Few', filter: { 'Device ID': [100, 101] } }] },
  });
  setUpItems({
    collar: ['Ash', 'Birch', 'Cedar', 'Elm', 'Fir'].map((name, index) => ({ id: 100 + index, name })),
    animal: [{ id: 7 }],
  });
  await render(TreeviewComponent, { treeviewItem: 'collar' });
  await settle();
  return TestBed.inject(TreeSelectionService);
}

async function tick(name: string, shiftKey = false) {
  // The event is built by hand because it must carry the Shift key, which the component reads from
  // the click itself.
  find(`input[aria-label="Select ${name}"]`).dispatchEvent(new MouseEvent('click', { bubbles: true, shiftKey }));
  await settle();
}

test('"Select All" takes only what the search lists', async () => {
  const selection = await showTree();
  await type('input', 'CED');
  expect(texts('.name')).toEqual(['Cedar']);
  await type('input', '103-101');
  await click('Select All');
  await type('input', '');
  // The range counts in both directions: "103-101" lists 101 to 103. With the search emptied all
  // five are listed again, three of them ticked.
  expect(selection.selection()).toEqual([101, 102, 103]);
  expect(texts('#treeview-select-all .count')).toEqual(['3/5']);
});

test('a tour unfolds the tree, and leaves an open one alone', async () => {
  await showTree();
  await click(find('#treeview-select-all button'));
  // The click above has folded the tree, so the first round must open it. The second finds it
  // open, where a mere toggle would fold it.
  for (const _ of ['folded', 'open']) {
    expandTreeviewSelectAll();
    await settle();
    expect(find('.nodes').hidden).toBe(false);
  }
});

test('Shift ranges start at the last single tick, and a selected row ignores clicks', async () => {
  const selection = await showTree();
  // Without an earlier tick there is no range yet, so this is a single tick and makes 101 the
  // start.
  await tick('Birch', true);
  await tick('Fir', true);
  await click(find('.node [aria-disabled=true]'));
  expect(selection.ids()).toEqual([101, 102, 103, 104]);
  // Cedar is ticked, so the range from Birch to Cedar (101 and 102) is unticked. The Shift tick on
  // Fir has not moved the start.
  await tick('Cedar', true);
  expect(selection.ids()).toEqual([103, 104]);
});

test('searching for an item that the saved filter hides switches to the default filter', async () => {
  checkLocalStorageVersion();
  localStorage.setItem('selectedStatusFilter', '{"filter":2}');
  const selection = await showTree();
  selection.setSelection([100, 7]);
  // No collar matches at all, so switching the filter would not help, and the selection stays.
  await type('input', 'nothing');
  expect(texts('.empty-state')).toEqual(['No items found']);
  expect(selection.selection()).toEqual([100, 7]);
  // Fir (104) exists but filter 2 hides it. The switch to the default filter drops the selected
  // collars and keeps animal 7.
  await type('input', 'Fir');
  expect(texts('.name')).toEqual(['Fir']);
  expect(selection.selection()).toEqual([7]);
});

test('on the map page a tick asks for the focus, and the focus icon comes with the positions', async () => {
  // The path must be set before the tree is rendered, since the focus helper reads it once when it
  // is created.
  history.pushState(null, '', '/map');
  onTestFinished(() => history.pushState(null, '', '/'));
  await showTree();
  const map = TestBed.inject(MapService);
  await tick('Elm');
  expect([map.requestedFocusItemId(), texts('.focused'), texts('.map-focus-btn')]).toEqual([103, ['Elm'], []]);

  TestBed.inject(PositionService).mapPositions.value.set([{ id: 103, positions: [{ idDevice: 103 }] }]);
  map.setSelectedMapItem(undefined);
  await settle();
  expect([map.requestedFocusItemId(), texts('.focused')]).toEqual([undefined, []]);
  await click(find('.map-focus-btn'));
  expect(map.selectedMapItemId()).toBe(103);
});
