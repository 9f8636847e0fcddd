/*
 * Opens the shared dialogs one at a time, works them as a user would through labels and form
 * fields, and compares what is shown or returned. Each test goes through openDialog, acts on the
 * rendered page and, where the result matters, awaits it last, because it exists only after a
 * click has closed the dialog. The expected objects are complete, so an extra or missing key fails
 * as well.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import { click, find, openDialog, screenProviders, texts, type } from '../testing/screen';
import { ConfirmDowngradePermissionComponent } from './confirm-downgrade-permission/confirm-downgrade-permission.component';
import { ConfirmPermissionComponent } from './confirm-permission/confirm-permission.component';
import { ConfirmationDialogComponent } from './confirmation-dialog/confirmation-dialog.component';
import { CreateGroupComponent } from './create-group/create-group.component';
import { DisabledSubsystemsDialogComponent } from './disabled-subsystems-dialog/disabled-subsystems-dialog.component';
import { EditDeviceComponent } from './edit-device/edit-device.component';
import { ExportCsvOptionsComponent } from './export-options/export-csv-options.component';
import { ExportCsvTypeOptionsComponent } from './export-options/export-csv-type-options.component';
import { ViewerJsonComponent } from './viewer-json/viewer-json.component';

// Vitest runs a function returned by a hook as its cleanup; `void` makes this hook return nothing.
beforeEach(() => void TestBed.configureTestingModule({ providers: screenProviders }));

// The data are optional for this dialog, so its title, question and check box state must all have
// defaults.
test('a confirmation works without data', async () => {
  const dialog = await openDialog(ConfirmationDialogComponent);
  expect(texts('h2, p')).toEqual(['Confirm', 'Are you sure?']);
  await click('Confirm');
  expect(await dialog.result()).toEqual({ toggle: false });
});

test('a confirmation reports its check box', async () => {
  const dialog = await openDialog(ConfirmationDialogComponent, {
    toggleText: 'All',
    toggleDefault: true,
    hideCancel: true,
  });
  expect(texts('.actions button')).toEqual(['Confirm']);
  // The box starts ticked through toggleDefault, so one click clears it and the result is false.
  await click('All');
  await click('Confirm');
  expect(await dialog.result()).toEqual({ toggle: false });
});

// One id gives the singular, two the plural in both places, and a missing label becomes "item". An
// empty list drops the whole part, just as no list would.
test.each([
  { ids: [12], itemLabel: 'collar', part: 'Reader for the following collar (ID: 12)?' },
  { ids: [12, 13], part: 'Reader for the following items (IDs: 12, 13)?' },
  { ids: [], part: 'Reader?' },
])('the downgrade question says "$part"', async ({ part, ...data }) => {
  await openDialog(ConfirmDowngradePermissionComponent, { name: 'Reader', ...data });
  expect(texts('p')[0]).toContain(part);
});

test('the permission question names role and kind, and closing it declines', async () => {
  const dialog = await openDialog(ConfirmPermissionComponent, { role: 'OWNER', type: 'collarGroup', multiple: true });
  expect(texts('p')).toEqual(['By giving Owner permission the user can edit and share the collar groups.']);
  // Closing gives an object and not an empty result, so `confirm` alone tells the opener that the
  // user declined.
  await click('Close');
  expect(await dialog.result()).toEqual({ confirm: false });
});

test('editing a device keeps an emptied name but not emptied notes, and Reset drops edits', async () => {
  const device = { id: 4, name: 'Lynx', label: 'mine', description: 'old' };
  const dialog = await openDialog(EditDeviceComponent, device);
  await type('[formControlName="description"]', 'dropped');
  // Has to bring back "old", or "dropped" would turn up in the result.
  await click('Reset');
  await type('[formControlName="deviceName"]', '');
  await type('[formControlName="deviceLabel"]', '');
  await click('Apply');
  // Both fields were emptied, yet the name is still "Lynx" while the label is now empty.
  expect(await dialog.result()).toEqual({ ...device, label: '' });
});

test('who may only read a device edits nothing but the notes', async () => {
  await openDialog(EditDeviceComponent, { id: 4, role: 'READER' });
  // Looks for fields without the readonly attribute, so a field added later without it would fail
  // this test.
  const editable = document.querySelectorAll('[formControlName]:not([readonly])');
  expect(Array.from(editable, (field) => field.getAttribute('formControlName'))).toEqual(['deviceLabel']);
});

test('a group needs a name and takes only members that are on offer, listed in natural order', async () => {
  const items = [
    { id: 1, name: 'Collar 10' },
    { id: 3, name: 'collar 9' },
    { id: 2, name: 'Collar 9' },
    { id: 4, name: 'Hidden', accessOnlyFromCollar: true },
  ];
  // Id 4 is selected but not on offer, so it must be missing from the members below.
  const dialog = await openDialog(CreateGroupComponent, { items, selectedItemsIds: [1, 4] });
  // Numbers compare by value, so 9 comes before 10. The two names that differ only in case tie,
  // and id 2 goes before id 3.
  expect(texts('mat-list-option')).toEqual(['Collar 9', 'collar 9', 'Collar 10']);
  // Without a name this click must not close the dialog; the steps after it need the form still
  // open.
  await click('Apply');
  await type('[formControlName="name"]', 'Herd');
  await click('Apply');
  expect(await dialog.result()).toEqual({
    group: { id: null, name: 'Herd', label: '', description: '', membersIds: [1] },
  });
});

test('cancelling a group hands back the selection, with what was not on offer', async () => {
  const items = [
    { id: 1, name: 'One' },
    { id: 4, name: 'Hidden', accessOnlyFromCollar: true },
  ];
  const dialog = await openDialog(CreateGroupComponent, { items, selectedItemsIds: [4] });
  await click('One');
  await click('Cancel');
  // The hidden id 4 comes first, followed by what was ticked in the list.
  expect(await dialog.result()).toEqual({ selectedItemsIds: [4, 1] });
});

test('disabled subsystems are those whose flag is not set', async () => {
  // The identifiers skip 1 to show that flags are looked up by identifier and not by place in the
  // list. Flag 3 is false, so System 3 appears; by place it would be System 2. Flag 1 is false
  // too, but no subsystem belongs to it.
  const subsystems = [0, 2, 3].map((identifier) => ({ identifier, name: `System ${identifier}` }));
  await openDialog(DisabledSubsystemsDialogComponent, {
    idDevice: 7,
    subsystems,
    disabledSubsystems: [true, false, true, false],
  });
  expect(texts('h2, li')).toEqual(['Device 7 - Disabled subsystems', 'System 3']);
});

test('export options give the tab character for TAB', async () => {
  const dialog = await openDialog(ExportCsvOptionsComponent, { hideMultipleFile: true });
  await click(find('mat-select'));
  await click('TAB');
  await click('Export');
  // The option reads TAB, but the result carries the character itself.
  expect(await dialog.result()).toEqual({ csvSeparator: '\t', exportType: 'csv', isSingleFile: true });
});

test('Reset restores the export fields but keeps the chosen tab', async () => {
  const dialog = await openDialog(ExportCsvTypeOptionsComponent, { csvSeparator: ';' });
  await click(find('mat-select'));
  await click('TAB');
  await click('KML');
  await click('Reset');
  await click('Export');
  // The separator is back at the semicolon it was opened with, while the KML tab chosen before
  // Reset still decides the type.
  expect(await dialog.result()).toEqual({ csvSeparator: ';', exportType: 'kml', isSingleFile: true });
});

// Text that parses is shown like the value it stands for, and text that does not is shown as a
// plain string.
test.each([
  { json: { list: [null] }, shown: '{1}list: [1] 0: null' },
  { json: '{"list":[null]}', shown: '{1}list: [1] 0: null' },
  { json: '{broken', shown: '"{broken"' },
])('the JSON viewer shows $json', async ({ json, shown }) => {
  await openDialog(ViewerJsonComponent, { json });
  // Spaces are removed on both sides, so the layout of the markup does not matter.
  expect(texts('.card-body')[0].replaceAll(' ', '')).toBe(shown.replaceAll(' ', ''));
});
