/*
 * Tests the deployment service through the screen and the cache, with either a fake desktop bridge
 * or a mocked HTTP backend answering its requests. Most cases fill the cache with one animal and
 * one collar, start a save, a form or a deletion, and then check the calls made, the dialogs shown
 * or what the cache holds. The last case tests the date rule directly, under a faked clock and
 * time zone.
 */
import { TestBed } from '@angular/core/testing';
import { expect, onTestFinished, test, vi } from 'vitest';
import { click, control, eventually, find, settle, texts, type } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { ItemService } from '../item/item.service';
import { answer, refuse, setUpItems } from '../testing/item-test-bed';
import { currentDeployment } from './deployment-dates';
import { DeploymentService } from './deployment.service';

/**
 * There is no end date, so this deployment counts as current at any time from its start on.
 */
const deployment = { id: 50, animalId: 7, collarId: 1, animalName: 'Bella', startDate: '2020-01-01T00:00:00.000Z' };
const bella = { id: 7, name: 'Bella', deployments: [deployment] };
const collar = { id: 1, deployments: [deployment] };

test('assigning a collar updates the animal, adds the deployment, and then both know their partner', async () => {
  const shell = fakeDesktopBridge({
    item: { update: (_kind, item) => item, getAll: (kind) => (kind === 'animal' ? [bella] : [collar]) },
    deployment: { add: () => deployment },
  });
  // Neither cached record has a deployment yet, so the partner names checked below can only come
  // from the lists fetched after the save.
  setUpItems({ animal: [{ id: 7 }], collar: [{ id: 1 }] });
  const service = TestBed.inject(DeploymentService);
  // The deployment already names animal 7, so `assignAnimal` here edits an existing animal and
  // adds a deployment instead of creating an animal.
  service.saveAnimalDeployment({
    type: 'assignAnimal',
    animal: { id: 7, description: 'White ear' },
    deployment: { ...deployment, id: undefined },
  });
  await settle();
  // The order matters: the deployment is added only after the animal is stored, and the lists are
  // fetched again only after both.
  expect(shell.calls.map(([name]) => name)).toEqual(['item.update', 'deployment.add', 'item.getAll', 'item.getAll']);
  expect(TestBed.inject(ItemService).getCurrentAnimalNameOfCollarId(1)).toBe('Bella');
  // The collar has no name of its own, so its id stands in as text.
  expect(TestBed.inject(ItemService).getCurrentCollarNameOfAnimalId(7)).toBe('1');
  expect(service.assignAnimalSignal()).toBe(true);
});

test('an animal can be chosen also when the form is asked for before the list is there', async () => {
  fakeDesktopBridge({ item: { getAll: () => [bella] } });
  // The cache starts without animals. With no animal named in the options, the form has to wait
  // for the whole list before it opens.
  setUpItems({ collar: [collar] });
  TestBed.inject(DeploymentService).animalDeploymentModal({ type: 'assignAnimal', collarId: 1 });
  await eventually(() => click(find('[formControlName="animalId"]')));
  expect(texts('mat-option')).toEqual(['Create new Animal', 'Bella']);
});

test('the form closes once its own change is stored, whether or not the lists are ever answered', async () => {
  // The promise of `getAll` never settles, so a save that waited for the refreshed lists would
  // hang here.
  fakeDesktopBridge({
    item: { update: (_kind, item) => item, getAll: () => new Promise(() => {}) },
    deployment: { update: () => deployment },
  });
  setUpItems({ animal: [{ ...bella, animalSpeciesId: 'lynx' }], collar: [collar] });
  TestBed.inject(DeploymentService).animalDeploymentModal({ type: 'edit', animalId: 7 });
  await eventually(() => control('Save'));
  await type('[formControlName="description"]', 'White ear');
  await answer('Save');
});

test('a detail that is taken back after the deployment was refused is taken back in the animal, too', async () => {
  // Only the first attempt is refused; the second falls back to the default and succeeds.
  const refuseOnce = vi.fn(() => deployment).mockImplementationOnce(() => refuse('overlap'));
  const shell = fakeDesktopBridge({
    item: { update: (_kind, item) => item, getAll: () => [] },
    deployment: { update: refuseOnce },
  });
  setUpItems({ animal: [{ ...bella, animalSpeciesId: 'lynx', description: 'White ear' }], collar: [collar] });
  TestBed.inject(DeploymentService).animalDeploymentModal({ type: 'edit', animalId: 7 });
  await eventually(() => control('Save'));
  // The first save stores "Typed by mistake" in the animal before the deployment is refused, and
  // the form's copy takes that over. The second save is therefore compared with "Typed by
  // mistake", and "White ear" counts as a change. Compared with the record as first shown, it
  // would look unchanged and never be sent.
  for (const description of ['Typed by mistake', 'White ear']) {
    await type('[formControlName="description"]', description);
    await click('Save');
  }
  // The edit is the last argument of `item.update`, so this keeps just the changed fields of each
  // save.
  const edits = shell.calls.filter(([name]) => name === 'item.update').map((call) => call.at(-1));
  expect(edits).toEqual([{ description: 'Typed by mistake' }, { description: 'White ear' }]);
});

// The first refusal names no animal, so "Bella" must come from the cached animal that holds
// deployment 50. The second has the sentence wrapped in a longer error text.
test.each([
  'please confirm the deletion of animal',
  'api DELETE to /user/deployments/50 failed with error: client. Status: 400. Message: please confirm the deletion of animal Bella.',
])('the last deployment goes with its animal after "%s"', async (refusal) => {
  // Refuses until the call comes with the confirmation, as the repeat after "Proceed" does.
  fakeDesktopBridge({
    deployment: { delete: (_id, confirmed) => void (confirmed || refuse(refusal)) },
    item: { getAll: (kind) => (kind === 'collar' ? [{ id: 1, deployments: [] }] : []) },
  });
  const { cache } = setUpItems({ animal: [bella], collar: [collar] });
  TestBed.inject(DeploymentService).deleteModal(deployment);
  await answer('Delete');
  expect(texts('.prose')).toEqual(['This operation will result in deleting Bella. Are you sure you want to proceed?']);
  await answer('Proceed');
  expect(cache.animal.entities()).toEqual([]);
  expect(cache.collar.entities()[0].deployments).toEqual([]);
});

// Over HTTP both the status and the sentence must fit: the second case fails on the text, the
// third on the status.
test.each([
  { status: 400, message: 'please confirm the deletion of animal Bella.', titles: ['Confirm Animal Deletion'] },
  { status: 400, message: 'overlap', titles: [] },
  { status: 500, message: 'please confirm the deletion of animal Bella.', titles: [] },
])('in a browser, $status "$message" opens $titles', async ({ status, message, titles }) => {
  const { http } = setUpItems({ animal: [bella] });
  TestBed.inject(DeploymentService).deleteModal(deployment);
  await answer('Delete');
  // The first request always goes out unconfirmed; the question depends on its being refused.
  http.expectOne('/user/deployments/50?confirmAnimalDeletion=false').flush({ message }, { status, statusText: 'No' });
  await settle();
  expect(texts('h2')).toEqual(titles);
});

// No collar is cached. The edit form finds Bella's latest deployment, takes collar id 1 from it,
// and makes do with a collar that has nothing but that id.
test('a collar that the user cannot see is known through its animal', () => {
  setUpItems({ animal: [bella] });
  expect(TestBed.inject(DeploymentService).animalDeploymentData({ type: 'edit', animalId: 7 })).toMatchObject({
    deployment,
    collar: { id: 1 },
  });
  const nameAt = (acquisitionTime: string) =>
    TestBed.inject(ItemService).findAnimalNameOfEvent({ idDevice: 1, acquisitionTime });
  // The start is inclusive: one second earlier the collar belongs to no animal.
  expect(['2019-12-31T23:59:59Z', '2020-01-01T00:00:00Z'].map(nameAt)).toEqual([undefined, 'Bella']);
});

// Offsets are in minutes and negative east of Greenwich. In Auckland, 11:00 UTC on 1 March plus
// 780 minutes gives 00:00 on 2 March, the start date as written; in Denver, 07:00 UTC minus 420
// minutes gives the same.
test.each([
  { place: 'Auckland', offset: -780, midnight: '2026-03-01T11:00:00Z' },
  { place: 'Denver', offset: 420, midnight: '2026-03-02T07:00:00Z' },
])('in $place, a deployment is current from midnight to midnight there', ({ offset, midnight }) => {
  // Only `Date` is faked, so real timers keep running.
  vi.useFakeTimers({ toFake: ['Date'] });
  // Registered before the assertion, so the clock and the time zone are restored even when the
  // test fails.
  onTestFinished(() => void vi.restoreAllMocks().useRealTimers());
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(offset);
  const day = { ...deployment, startDate: '2026-03-02T00:00:00.000Z', endDate: '2026-03-02T23:59:59.999Z' };
  const isCurrentAfter = (minutes: number) => {
    vi.setSystemTime(Date.parse(midnight) + minutes * 60_000);
    return currentDeployment([day]) !== undefined;
  };
  // Minute 1439 is 23:59 and still inside the day; minute 1440 is the next midnight, just past the
  // end at 23:59:59.999.
  expect([-1, 0, 24 * 60 - 1, 24 * 60].map(isCurrentAfter)).toEqual([false, true, true, false]);
});
