/*
 * Drives the deployment dialog as a user would, by typing, choosing and clicking, and checks the
 * fields and the result it closes with. The tooltip and the calendar rules are tested without a
 * dialog, on a bare form. Many of the tests share one deployment of animal 7 and collar 1234 that
 * takes up March 2024, and their dates are picked to fall inside, beside or across that month.
 */
import { TestBed } from '@angular/core/testing';
import { MatDialogState } from '@angular/material/dialog';
import { beforeEach, expect, test } from 'vitest';
import type { DeploymentDto } from '#common/records/items/deployment';
import { DateHelper } from '#web/shared/dates/date-helper';
import { click, control, find, openDialog, press, screenProviders, texts, type } from '#web/shared/testing/screen';
import type { AnimalDeploymentData } from '../animal-deployment';
import { AnimalDeploymentDialogComponent } from './animal-deployment-dialog.component';
import { dateRules } from './date-rules';
import { createDeploymentForm } from './deployment-form';
import { submitTooltip } from './submit-tooltip';

/**
 * Runs from the first to the last millisecond of its days, like the instants expected in the
 * results below, so that neighbouring days do not overlap.
 */
const march: DeploymentDto = {
  id: 1,
  animalId: 7,
  collarId: 1234,
  startDate: '2024-03-01T00:00:00.000Z',
  endDate: '2024-03-31T23:59:59.999Z',
  endType: 'REMOVED',
};
const collar = { id: 1234, deployments: [march] };
const animalSpeciesOptions = [
  { id: 'deer', english: 'Red Deer' },
  { id: 'lynx', english: 'Lynx' },
];

/**
 * The test's data is spread last and so replaces the defaults, including the list of collars.
 */
const open = (data: Partial<AnimalDeploymentData> & Pick<AnimalDeploymentData, 'type'>) =>
  openDialog(AnimalDeploymentDialogComponent, { collars: [collar], animals: [], animalSpeciesOptions, ...data });
const field = (name: string) => `[formControlName="${name}"]`;
const valueOf = (name: string) => find<HTMLInputElement>(field(name)).value;
const day = DateHelper.isoToDatePickerDate;

/**
 * The field has to be opened first, since a select renders its options only while it is open.
 */
async function choose(name: string, option: string) {
  await click(find(field(name)));
  await click(option);
}

beforeEach(() => {
  TestBed.configureTestingModule({ providers: screenProviders });
});

test('a new animal is named after its collar, and must end before the next deployment', async () => {
  const { result } = await open({ type: 'assignAnimal', collar });
  // Typed before the animal is chosen, to show that choosing a new one does not blank the fields
  // when no stored animal was shown.
  await type(field('description'), 'White ear');
  await choose('animalId', 'Create new Animal');
  expect(['name', 'description'].map(valueOf)).toEqual(['Animal for Collar 1234', 'White ear']);
  await choose('species', 'Red Deer');
  expect(valueOf('name')).toBe('Red Deer 1234');
  // Typing makes the name dirty, so the change to Lynx below must not replace it.
  await type(field('name'), 'Berta');
  await choose('species', 'Lynx');

  await type(field('startDate'), '2024-01-10');
  // 5 March lies within the collar's deployment, so the form must refuse it. 29 February is the
  // last free day before that deployment starts. The end can be entered without ticking anything,
  // because a start before 1 March closes the deployment.
  await type(field('endDate'), '2024-03-05');
  expect(control('Assign Animal').getAttribute('aria-disabled')).toBe('true');
  await type(field('endDate'), '2024-02-29');
  await click('Assign Animal');

  // Expected twice, because a new animal carries its first deployment. The animalId 0 is
  // newAnimalId.
  const deployment = {
    collarId: 1234,
    animalId: 0,
    startDate: '2024-01-10T00:00:00.000Z',
    endDate: '2024-02-29T23:59:59.999Z',
  };
  expect(await result()).toMatchObject({
    deployment,
    animal: { name: 'Berta', animalSpeciesId: 'lynx', deployments: [deployment] },
  });
});

test('neither Escape nor a click beside the form gives up what was entered', async () => {
  const { handle, result } = await open({ type: 'add' });
  await type(field('deployComment'), 'Ear tag 12');
  await press('Escape');
  await click(find('.cdk-overlay-backdrop'));
  expect([handle.getState(), valueOf('deployComment')]).toEqual([MatDialogState.OPEN, 'Ear tag 12']);
  await click('Cancel');
  expect(await result()).toBeUndefined();
});

test('choosing a collar clears a start that lies within one of its deployments', async () => {
  await open({ type: 'add' });
  // Entered while no collar is chosen, so that it is the choice of the collar that finds 10 March
  // taken.
  await type(field('startDate'), '2024-03-10');
  await choose('collarId', '1234');
  expect(valueOf('startDate')).toBe('');
});

test('choosing another animal leaves what was entered about the deployment, but for a start within one of its own', async () => {
  const animals = [
    { id: 7, name: 'Berta', deployments: [march] },
    { id: 8, name: 'Anna', animalSpeciesId: 'lynx' },
  ];
  // This collar has no deployments, so only the chosen animal's can clear the start. Anna has none
  // and the date stays; Berta's covers March and it goes.
  await open({ type: 'assignAnimal', collar: { id: 1234 }, animals });
  await type(field('startDate'), '2024-03-10');
  await type(field('deployComment'), 'Ear tag 12');
  await choose('animalId', 'Anna');
  expect(['name', 'startDate', 'deployComment'].map(valueOf)).toEqual(['Anna', '2024-03-10', 'Ear tag 12']);
  await choose('animalId', 'Berta');
  expect(['name', 'startDate', 'deployComment'].map(valueOf)).toEqual(['Berta', '', 'Ear tag 12']);
});

test("reopening a deployment drops its end, and a reader's animal keeps its own values", async () => {
  const animal = { id: 7, name: 'Berta', role: 'READER' as const, animalSpeciesId: 'unlisted', deployments: [march] };
  const { result } = await open({ type: 'edit', collar, animal, deployment: march });
  expect(valueOf('endDate')).toBe('2024-03-31');
  // The stored end has ticked this box, so the click unticks it and disables the end fields.
  await click('Close Deployment');
  await click('Save');
  // The end is named with undefined, as deploymentResult does for an open deployment.
  const reopened = { id: 1, startDate: march.startDate, endDate: undefined, endType: undefined };
  expect(await result()).toMatchObject({ animal, deployment: reopened });
});

test('an animal keeps a species that is not on the list', async () => {
  const animal = { id: 7, name: 'Berta', animalSpeciesId: 'unlisted', deployments: [march] };
  const { result } = await open({ type: 'edit', collar, animal, deployment: march });
  // Makes the form dirty, without which it could not be saved.
  await type(field('description'), 'Lame');
  await click('Save');
  expect(await result()).toMatchObject({ animal: { ...animal, description: 'Lame' } });
});

test('an animal that is seen only through its collar takes no notes and no colour', async () => {
  const animal = { id: 7, name: 'Berta', role: 'READER' as const, accessOnlyFromCollar: true, deployments: [march] };
  await open({ type: 'edit', collar, animal, deployment: march });
  expect(find(field('personalNotes'))).toHaveProperty('disabled', true);
  // The colour button is checked through an inert ancestor and not through a disabled property of
  // its own.
  expect(control('Choose colour').closest('[inert]')).not.toBeNull();
  expect(find(field('deployComment'))).toHaveProperty('disabled', false);
});

test('coordinates take one sign and one point, and name their range', async () => {
  await open({ type: 'add' });
  const latitude = find<HTMLInputElement>('[quillmarkDecimalKeys="signed"]');
  // dispatchEvent returns false when a handler prevented the default, so filtering with this keeps
  // the keys that the directive lets through.
  const passes = (key: string) => latitude.dispatchEvent(new KeyboardEvent('keydown', { key, cancelable: true }));
  expect(['-', '.', ',', '5', 'Tab', 'e'].filter(passes)).toEqual(['-', '.', ',', '5', 'Tab']);
  await type('[quillmarkDecimalKeys="signed"]', '-95.5');
  // The field now holds a sign and a point, so only the digit passes. Once everything is selected,
  // the old text no longer counts and both may be typed again.
  expect(['-', '.', ',', '5'].filter(passes)).toEqual(['5']);
  latitude.select();
  expect(['-', '.', '5'].filter(passes)).toEqual(['-', '.', '5']);
  expect(texts('mat-error')).toEqual(['Range: -90 to 90']);
});

test('the tooltip names the first three problems', () => {
  const form = createDeploymentForm({ collar: false, animal: false });
  expect(submitTooltip(form)).toBe('No changes detected.');
  form.markAsDirty();
  // The name is missing, weight 0 is below the minimum of 0.01, and "-" is no number. The dots
  // stand for a fourth problem: on a bare form the end date is enabled and required.
  form.patchValue({ species: { id: 'deer' }, startDate: new Date(), weight: '0', latitude: '-' });
  expect(submitTooltip(form)).toBe(
    'Please fix the following issues: Name is required, weight has an invalid value, Start Latitude must be a valid number...',
  );
});

// Each row gives a calendar, a day, what else is entered and whether the day is offered. 31 March
// is taken and 1 April is free. A start on 1 February with an end on 10 April would span March,
// but that end counts only when the deployment is closed. An end on the day of the start is fine,
// since it means the end of that day. A death may fall on 1 March, when the deployment starts, but
// not before.
test.each([
  ['startDate', '2024-03-31', {}, false],
  ['startDate', '2024-04-01', {}, true],
  ['startDate', '2024-02-01', { closeDeployment: true, endDate: day('2024-04-10') }, false],
  ['startDate', '2024-02-01', { closeDeployment: false, endDate: day('2024-04-10') }, true],
  ['startDate', '2024-05-02', { dateOfDeath: day('2024-05-01') }, false],
  ['endDate', '2024-04-05', { startDate: day('2024-04-05') }, true],
  ['endDate', '2024-04-04', { startDate: day('2024-04-05') }, false],
  ['dateOfBirth', '2024-03-02', {}, false],
  ['dateOfDeath', '2024-02-28', {}, false],
  ['dateOfDeath', '2024-03-01', {}, true],
] as const)('%s on %s with %o is offered: %s', (name, text, entered, isOffered) => {
  const value = { ...createDeploymentForm({ collar: false, animal: false }).getRawValue(), ...entered };
  expect(dateRules(value, [march], [march])[name](day(text))).toBe(isOffered);
});
