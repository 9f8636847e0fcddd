/*
 * Covers what the item lists do with ticked rows: which actions are offered for which roles, how
 * ticks and the item selection follow each other, and what an export contains. The first tests
 * question the rules and TickedItems directly, without a page. The later ones render the collars
 * page or call a service, over a fake desktop bridge whose answers can be delayed or refused.
 */
import { Location } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { MatIconTestingModule } from '@angular/material/icon/testing';
import { Router } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { beforeEach, expect, test, vi } from 'vitest';
import type { ShareRole } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { CollarDto } from '#common/records/items/device';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { answer, refuse, setUpItems } from '#web/items/testing/item-test-bed';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';
import { click, control, eventually, find, render, settle, texts } from '#web/shared/testing/screen';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { CollarTelemetryExportService } from './collars/collar-telemetry-export.service';
import { CollarsPageComponent } from './collars/collars-page.component';
import { suitsDropOff } from './drop-offs/suits-drop-off';
import { type ListKind, offeredActions } from './multi-select/offered-actions';
import { TickedItems } from './multi-select/ticked-items';

/**
 * Ids count from 1 in the order of the roles, so the first role belongs to item 1.
 */
const withRoles = (...roles: ShareRole[]) =>
  roles.map((role, index) => ({ id: index + 1, name: `Item ${index + 1}`, role }));

function tickAll(kind: ListKind, roles: ShareRole[]): TickedItems {
  const items = withRoles(...roles);
  setUpItems({ [kind]: items });
  // No item has the id 99. Such a tick must not change the actions, which the tests expect from
  // the given roles alone.
  TestBed.inject(TableSelectionService).selectMultiple([...items.map(({ id }) => id), 99]);
  // TickedItems calls inject in its field initialisers, which works only within an injection
  // context.
  return TestBed.runInInjectionContext(() => new TickedItems(kind));
}

beforeEach(() => {
  TestBed.configureTestingModule({
    imports: [MatIconTestingModule],
    providers: [{ provide: DesktopFrontendProviderService, useValue: {} }],
  });
});

// The actions are compared in order. In the collar case both roles pass for data managers, so
// notification and manageGroup appear, but one is below device manager, so the two Movebank
// actions do not. A single owner among the items is enough to drop unsubscribeFromItems.
test.each<[ListKind, ShareRole[], string]>([
  ['animal', ['OWNER', 'OWNER'], 'createGroup showData showOnMap manageGroup managePermission removeItems'],
  ['animal', ['OWNER', 'READER'], 'createGroup showData showOnMap managePermission'],
  [
    'collar',
    ['DATA_MANAGER', 'DEVICE_MANAGER'],
    'createGroup showData copyIds showOnMap notification manageGroup managePermission unsubscribeFromItems',
  ],
  ['trap', ['READER', 'DEVICE_MANAGER'], 'createGroup copyIds unsubscribeFromItems'],
  ['dropOff', ['OWNER', 'DEVICE_MANAGER'], 'managePermission'],
])('the side bar of %ss held as %o offers %s', (kind, roles, actions) => {
  expect(tickAll(kind, roles).multiSelectActions().join(' ')).toBe(`downloadCSV ${actions}`);
});

test('access to an animal that is seen only through its collar cannot be given up', () => {
  const [, mayLeave] = offeredActions.animal.find(([action]) => action === 'unsubscribeFromItems') ?? [];
  const seen = [
    { id: 1, role: 'READER' as const },
    { id: 2, role: 'READER' as const, accessOnlyFromCollar: true },
  ];
  // Each animal is judged alone; judged together, the second would bar the first as well.
  expect(seen.map((animal) => mayLeave?.([animal]))).toEqual([true, false]);
});

test('the multi-manage dialog has its own role rules, and hands its action to the list', async () => {
  const ticked = tickAll('collar', ['OWNER', 'READER']);
  // No list page is rendered here, so the header button's handler is called directly.
  ticked.multiManageButton.onClick?.(new MouseEvent('click'));
  await settle();
  // The reader among the two rules out "Manage Permission", though the side bar offers it for
  // collars at any role. "Manage Notification" is the reverse: the side bar wants data managers,
  // the dialog has no condition. The owner rules out giving up access.
  expect(texts('h2, [body] button')).toEqual([
    '2 Items Selected',
    'Export data',
    'Create Group',
    'Show data',
    'Show on map',
    'Copy IDs',
    'Manage Notification',
  ]);
  await click('Export data');
  // The choice closes the dialog, which passes the action on to onSidebarAction. The trigger
  // starts undefined, so its first flip gives true.
  await eventually(() => expect(ticked.exportSelectedTrigger()).toBe(true));
});

test.each<[Partial<CollarDto>, boolean, boolean]>([
  [{}, true, true],
  [{ role: 'DATA_MANAGER' }, false, false],
  [{ internalDropOffId: 5 }, false, true],
  [{ externalDropOffId: 5 }, true, false],
  [{ deviceTypeCustomerName: 'Orbeth Larch' }, false, true],
  [{ deviceTypeCustomerName: 'Duvrin' }, true, false],
])('a collar with %o takes an internal drop-off: %s, an external one: %s', (fields, ...expected) => {
  // The collar is held as device manager unless the case says otherwise, so each case shows the
  // effect of a single field. A drop-off already attached blocks only its own sort.
  const collar: CollarDto = { id: 1, role: 'DEVICE_MANAGER', ...fields };
  expect((['INTERNAL', 'EXTERNAL'] as const).map((type) => suitsDropOff(collar, { id: 2, type }))).toEqual(expected);
});

test('the collars page starts with the item selection in its own order, not with stale ticks, and then leads it', async () => {
  fakeDesktopBridge({});
  setUpItems({ collar: withRoles('OWNER', 'OWNER', 'OWNER'), animal: [{ id: 70 }] });
  const tree = TestBed.inject(TreeSelectionService);
  const table = TestBed.inject(TableSelectionService);
  // Item 70 is an animal and is ticked in the table as if left over from another list. The collars
  // page must start with 2 and 3 from the item selection instead.
  tree.setSelection([70, 2, 3]);
  table.selectMultiple([70]);
  await render(CollarsPageComponent);
  expect(table.selectionSignal()).toEqual([2, 3]);
  expect(texts('tr.data-row td:nth-child(2)')).toEqual(['1', '2', '3']);
  table.toggleCheckbox(1);
  await settle();
  // The new tick is added at the end, and animal 70 stays selected although this list cannot show
  // it.
  expect(tree.selection()).toEqual([70, 2, 3, 1]);
});

test('going back to a list keeps what was ticked there, not what it was once sent', async () => {
  fakeDesktopBridge({});
  setUpItems({ collar: withRoles('OWNER', 'OWNER', 'OWNER') });
  const router = TestBed.inject(Router);
  router.resetConfig([
    { path: 'collars', component: CollarsPageComponent },
    { path: 'map', children: [] },
  ]);
  // The router follows the browser's history only once this listener is set up; without it, going
  // back would change the address but not the page.
  router.setUpLocationChangeListener();
  await RouterTestingHarness.create();
  const table = TestBed.inject(TableSelectionService);
  await router.navigateByUrl('/collars', { state: { initialSelection: [1, 2] } });
  await eventually(() => expect(table.selectionSignal()).toEqual([1, 2]));
  // From the sent [1, 2], ticking 3 and unticking 1 leaves [2, 3]. Coming back must give that, not
  // apply the sent selection again.
  table.toggleCheckbox(3);
  table.toggleCheckbox(1);
  await settle();
  await router.navigateByUrl('/map');
  TestBed.inject(Location).back();
  await eventually(() => expect(texts('tr.data-row')).toHaveLength(3));
  expect(table.selectionSignal()).toEqual([2, 3]);
});

test('an export waits for all that the list shows, and holds the rows that were ticked', async () => {
  const [collars, groups] = [Promise.withResolvers<AnyItemDto[]>(), Promise.withResolvers<AnyItemDto[]>()];
  // Collars and groups are answered by separate promises, so the test decides which arrives first.
  // Kinds other than collars share the second one.
  fakeDesktopBridge({ item: { getAll: (kind) => (kind === 'collar' ? collars : groups).promise } });
  const { cache } = setUpItems();
  // The light records give the table rows to tick while the full collars are still on their way.
  cache.collar.addLightToCache(withRoles('OWNER', 'OWNER', 'OWNER'));
  cache.collar.getAll();
  cache.collarGroup.getAll();
  await render(CollarsPageComponent);
  const table = TestBed.inject(TableSelectionService);
  table.selectMultiple([1, 2]);
  await settle();
  await click('Export selected');
  // As a saved filter does when it arrives.
  table.deselectAll();
  collars.resolve([1, 2, 3].map((id) => ({ id, positionCount: 100 + id })));
  await settle();
  // The collars are there but the groups are not, and the file names groups too, so the export has
  // to go on waiting.
  expect(control('Loading…')).toHaveProperty('disabled', true);
  groups.resolve([{ id: 9, name: 'North', membersIds: [1] }]);
  await settle();

  // The spy catches the file on its way to the browser, and the link's click is silenced so that
  // no download starts.
  const address = vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:file');
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
  await answer('Export');
  const [file] = await eventually(() => address.mock.lastCall ?? refuse('no file'));
  const lines = file instanceof Blob ? (await file.text()).split('\n') : [];
  // Collar 1 has the position count 101 and belongs to North; collar 2 has 102. Collar 3 is
  // missing because it was not ticked when the export was asked for, and the ticks removed since
  // then make no difference.
  expect(lines.slice(1)).toEqual([expect.stringMatching(/^1,.*,101,.*,North,/), expect.stringMatching(/^2,.*,102,/)]);
});

test('a "Synchronize" switch that could not be saved moves back', async () => {
  const shell = fakeDesktopBridge({ item: { disableCollarSync: () => refuse('database is locked') } });
  setUpItems({ collar: withRoles('OWNER') });
  await render(CollarsPageComponent);
  const toggle = await eventually(() => find('[role="switch"][aria-label="Synchronize"]'));
  await click(toggle);
  // The call is checked first, so that the final state cannot be taken for a switch that never
  // tried to save.
  expect(shell.callsTo('item', 'disableCollarSync')).toHaveLength(1);
  await eventually(() => expect(toggle.getAttribute('aria-checked')).toBe('true'));
});

test('a collar without telemetry is fetched first, and then gives a notice in place of a file', async () => {
  const shell = fakeDesktopBridge({ item: { get: () => ({ id: 1 }) } });
  const { notices } = setUpItems();
  const catalogue = TestBed.inject(DeviceDataService);
  // The catalogue is filled, so an empty one cannot be the reason for the notice.
  catalogue.parameters.set([{ id: 'parameter', name: 'Beacon', subsystemId: 'radio', identifier: 1 }]);
  catalogue.parameterCategories.set([{ id: 'category', name: 'Radio' }]);
  TestBed.inject(CollarTelemetryExportService).exportTelemetryData({ id: 1 });
  await eventually(() => expect(notices).toEqual(['No parameter data available for this device']));
  // The fetched collar has no telemetry either, and it must not be fetched a second time.
  expect(shell.callsTo('item', 'get')).toHaveLength(1);
});
