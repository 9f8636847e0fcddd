/*
 * Renders the item widgets one at a time against the test bed for items and checks what the user
 * reads and can operate. Each test sets inputs, acts through the screen helpers and then compares
 * texts or emitted outputs. Storage, clock and time zone are shared by the whole run, so the hooks
 * reset them around every test.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Settings } from 'luxon';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AnimalDetailsComponent } from '#web/item-pages/details/animal/animal-details/animal-details.component';
import { DropoffStringComponent } from '#web/item-pages/details/drop-off-string/drop-off-string.component';
import {
  click,
  control,
  drag,
  emitted,
  eventually,
  find,
  openDialog,
  press,
  render,
  setInputs,
  texts,
  type,
} from '#web/shared/testing/screen';
import { setUpItems } from '../testing/item-test-bed';
import { CollarDetailsComponent } from './collar-details/collar-details.component';
import { DeploymentsTimelineComponent } from './deployments-timeline/deployments-timeline.component';
import { DeviceSelectorComponent } from './device-selector/device-selector.component';
import { EventsStatusComponent } from './events-status/events-status.component';
import { DetailsTopBarComponent } from './top-bar/details-top-bar/details-top-bar.component';

const values = () => texts('quillmark-details-item .value');

// Session storage outlives a test, so what one widget keeps there would otherwise reach the next
// test.
beforeEach(() => {
  sessionStorage.clear();
  setUpItems();
});

// Both are global: a faked date or a changed zone would shift the dates in the tests that follow.
afterEach(() => {
  vi.useRealTimers();
  Settings.defaultZone = 'system';
});

test('the device clock adds the age of its record, and restarts with the next one', async () => {
  // Only `Date` is faked, so real timers go on and `eventually` can still wait. The record is from
  // 08:00:00 and now is 08:01:30, an age of 90 seconds, which turns the device time 12:00:00 into
  // 12:01:30.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2024-05-01T08:01:30Z') });
  const device = { deviceId: 1, time: '2024-05-01T08:00:00Z', deviceTime: '2024-05-01T12:00:00Z' };
  const bar = await render(DetailsTopBarComponent, { connectedDevice: device });
  await eventually(() => expect(texts('.clock')[0]).toMatch(/^2024-05-01 12:01:3/));
  // The same 90 seconds on the new device time give 00:01:30 in 2020. A clock that kept its first
  // start would still show 2024.
  await setInputs(bar, { connectedDevice: { ...device, deviceId: 2, deviceTime: '2020-01-01T00:00:00Z' } });
  await eventually(() => expect(texts('.clock')[0]).toMatch(/^2020-01-01 00:01:3/));
  // Without a device time there is nothing to count from, so the clock is blank.
  await setInputs(bar, { connectedDevice: { deviceId: 3 } });
  expect(texts('.clock')).toEqual(['']);
  expect(texts('button')).toEqual([]);
});

// The deployments go in with the later one first and must come out by start date. The one without
// an end date is the current one. The user has a role for collar 1 but none for collar 2, and only
// one pair of Delete and Edit appears for the two.
test('the timeline is in order, offers edits by role, and asks for a collar that the user lacks', async () => {
  const timeline = await render(DeploymentsTimelineComponent, {
    deployments: [
      { id: 1, animalId: 9, collarId: 2, startDate: '2024-03-03T23:30:00Z' },
      { id: 2, animalId: 9, collarId: 1, startDate: '2020-01-01T00:00:00Z', endDate: '2021-01-01T00:00:00Z' },
    ],
    collars: [{ id: 1, role: 'DEVICE_MANAGER' }],
    animals: [{ id: 9, role: 'OWNER' }],
  });
  const asked = emitted(timeline.componentInstance.askCollarPermmision);
  expect(texts('h3')).toEqual(['Collar: 1', 'Collar: 2']);
  expect(texts('.current h3')).toEqual(['Collar: 2']);
  expect(texts('button')).toEqual(['Delete', 'Edit', 'Collar', 'Collar']);

  // For the collar that is not in `collars` the click emits a request with its id, and the page
  // stays where it is.
  await click('Collar');
  expect(asked).toEqual([{ target: 'collar', ids: [2] }]);
  expect(TestBed.inject(Router).url).toBe('/');
  // The content follows the pointer: 120 pixels to the left scroll the timeline 120 to the right.
  await drag(find('ol'), -120);
  expect(timeline.nativeElement.scrollLeft).toBe(120);
});

// The third value has to stay blank, since a missing statement is neither life nor death.
test('an event that does not say whether the animal lives is not shown as a death', async () => {
  const lastSeparation = { idDevice: 1, idSensor: 7, acquisitionTime: '2024-03-05T23:59:59Z' };
  await render(EventsStatusComponent, { statusEvents: { lastSeparation } });
  await eventually(() => expect(values()).toEqual(['7', '05 Mar 2024 23:59:59', '', 'Not Received']));
});

test('the chosen sensor stays while its events load again', async () => {
  const event = { idDevice: 1, idSensor: 7, acquisitionTime: '2024-03-05T23:59:59Z' };
  const statusEvents = { lastProximity: event, lastVirtualFence: { ...event, vfEntered: 'Yes' } };
  const status = await render(EventsStatusComponent, { statusEvents });
  await click('Virtual Fence');
  await setInputs(status, { isLoading: true });
  // The spread makes a new object with the same events, as a second answer would, so the input
  // really changes.
  await setInputs(status, { isLoading: false, statusEvents: { ...statusEvents } });
  expect(texts('[role=tab][aria-selected=true]')).toEqual(['Virtual Fence']);
});

// Midnight UTC on 3 March is 17:00 on 2 March in Denver, so a date formatted in local time would
// be a day early. The date of birth would slip to 5 May in the same way.
test('west of Greenwich an animal keeps its UTC days', async () => {
  Settings.defaultZone = 'America/Denver';
  const deployments = [{ id: 1, animalId: 1, collarId: 5, startDate: '2024-03-03T00:00:00Z' }];
  await render(AnimalDetailsComponent, {
    animal: { id: 1, name: 'Freya', dateOfBirth: '2022-05-06T00:00:00Z', deployments },
  });
  expect(values()).toEqual(['Freya', '5 - Deployed: 03 Mar 2024 - Present', '2022-05-06']);
});

test('the Movebank switch reports a click without moving, and is locked for a reader', async () => {
  const movebankAccount = { movebankUsername: 'me', deviceList: [{ idDevice: 5, forwardData: true }] };
  const card = await render(CollarDetailsComponent, { collar: { id: 5, role: 'OWNER' }, movebankAccount });
  const toggled = emitted(card.componentInstance.toggleMovebankDevice);
  const toggle = control('Auto forward new data to Movebank');
  // The output carries the state before the click. No input changes afterwards, so the switch has
  // to stay on.
  await click(toggle);
  expect(toggled).toEqual([{ id: 5, isInMovebank: true }]);
  expect(toggle.getAttribute('aria-checked')).toBe('true');
  await setInputs(card, { collar: { id: 5, role: 'READER' } });
  expect(toggle).toHaveProperty('disabled', true);
});

// Relative times are in milliseconds: 90,061,001 is 86,400,000 + 3,600,000 + 60,000 + 1,000 + 1,
// and units that are zero are left out, as in the second row. Absolute times are seconds since the
// start of 2000, so 86,400 is one day later.
test.each([
  ['RELATIVE', 90_061_001, '1 d 1 h 1 m 1 s 1 ms'],
  ['RELATIVE', 1_209_600_500, '2 w 500 ms'],
  ['ABSOLUTE', 86_400, '2000-01-02 00:00:00'],
] as const)('a drop-off with the %s release time %d', async (releaseTimeMode, releaseTime, text) => {
  await openDialog(DropoffStringComponent, { id: 1, releaseTimeMode, releaseTime });
  expect(values().at(-1)).toBe(text);
});

// The range covers ids of collars and of a trap alike, and the rows come out with the highest id
// first.
test('the device selector takes the known ids, keeps the rest in its field, and remembers its rows', async () => {
  const allDeviceIds = { collars: [37789, 37790, 37791], traps: [37792] };
  const rows = ['37792', '37791', '37790', '37789'];
  const selector = await render(DeviceSelectorComponent, { allDeviceIds });
  await type('input', '37789-37792, 99999, foo');
  await press('Enter');
  expect(texts('.devices mat-checkbox')).toEqual(rows);
  await eventually(() => expect(find<HTMLInputElement>('input').value).toBe('99999, foo'));

  // The second selector is a new instance, so the rows must have been kept outside the component.
  selector.destroy();
  await render(DeviceSelectorComponent, { allDeviceIds });
  expect(texts('.devices mat-checkbox')).toEqual(rows);
});
