/*
 * Defines the controls of the deployment form with their validators, and turns stored records into
 * values for them. Numbers are held as text, where an empty text means that none is given, while
 * choices and days use null. The two functions for stored values each cover a part of the form, so
 * an animal can be exchanged without touching what was entered about its deployment. The lists of
 * names say which controls are enabled or disabled together.
 */
import { type AbstractControl, FormControl, FormGroup, type ValidatorFn, Validators } from '@angular/forms';
import type { DateTime } from 'luxon';
import type { AgeClass, AnimalSex, DeploymentEndType } from '#common/records/enumerations/item';
import type { AnimalDto, AnimalSpeciesDto } from '#common/records/items/animal';
import type { DeploymentDto } from '#common/records/items/deployment';
import { DateHelper } from '#web/shared/dates/date-helper';
import { optionalNumber } from '#web/shared/forms/optional-number';

/** A stored day is a `Date` until the user picks another. */
export type PickedDay = Date | DateTime | null;

/** The choice "Create new Animal". */
export const newAnimalId = 0;

/**
 * An empty text passes, so a number stays optional unless another validator requires it.
 */
const numeric: ValidatorFn = ({ value }: AbstractControl<string>) =>
  value === '' || optionalNumber(value) !== undefined ? null : { invalidNumericInput: true };

const choice = <Value>(...validators: ValidatorFn[]) => new FormControl<Value | null>(null, validators);
const text = (...validators: ValidatorFn[]) => new FormControl('', { nonNullable: true, validators });
const flag = () => new FormControl(false, { nonNullable: true });
/**
 * The limits themselves are allowed. Validators.min and Validators.max pass over text that is no
 * number, such as "-", so numeric has to catch that; "-95.5" fails the minimum for a limit of 90.
 */
const degrees = (limit: number) => text(Validators.min(-limit), Validators.max(limit), numeric);

/** The order of the controls is that of the submit tooltip's messages. */
export function createDeploymentForm(choices: { collar: boolean; animal: boolean }) {
  // A choice that is not offered must not be required, or its empty control would keep the form
  // invalid.
  const requiredIf = (isOffered: boolean) => (isOffered ? Validators.required : Validators.nullValidator);
  return new FormGroup({
    collarId: choice<number>(requiredIf(choices.collar)),
    animalId: choice<number>(requiredIf(choices.animal)),
    species: choice<AnimalSpeciesDto>(Validators.required),
    name: text(Validators.required),
    sex: choice<AnimalSex>(),
    selectedColor: choice<string>(),
    dateOfBirth: choice<PickedDay>(),
    dateOfDeath: choice<PickedDay>(),
    deathComment: text(),
    description: text(),
    personalNotes: text(),
    startDate: choice<PickedDay>(Validators.required),
    age: choice<AgeClass>(),
    weight: text(Validators.min(0.01), numeric),
    latitude: degrees(90),
    longitude: degrees(180),
    deployPerson: text(),
    deployComment: text(),
    shareWithCollarUsers: flag(),
    closeDeployment: flag(),
    endDate: choice<PickedDay>(Validators.required),
    endType: choice<DeploymentEndType>(),
    endLatitude: degrees(90),
    endLongitude: degrees(180),
    endPerson: text(),
  });
}

export type DeploymentForm = ReturnType<typeof createDeploymentForm>;
export type DeploymentFormValue = ReturnType<DeploymentForm['getRawValue']>;

/** They count only while the deployment is closed. */
export const endFields = ['endDate', 'endType', 'endLatitude', 'endLongitude', 'endPerson'] as const;

/** A reader of the animal may not change them. */
export const animalFields = [
  'species',
  'name',
  'sex',
  'dateOfBirth',
  'dateOfDeath',
  'deathComment',
  'description',
] as const;

/** The user's own, kept with their share of the animal. Who sees it only through its collar has none. */
export const shareFields = ['personalNotes', 'selectedColor'] as const;

/**
 * Gives a value for every field of the animal, blank where it has none, so that patching leaves
 * nothing of the animal shown before. A species missing from the list becomes null, so the list
 * should include the animal's own.
 */
export function valuesOfAnimal(animal: AnimalDto, species: readonly AnimalSpeciesDto[]): Partial<DeploymentFormValue> {
  return {
    animalId: animal.id,
    species: species.find(({ id }) => id === animal.animalSpeciesId) ?? null,
    name: animal.name ?? '',
    sex: animal.animalSex ?? null,
    selectedColor: animal.colorRgbCode ?? null,
    dateOfBirth: DateHelper.isoToDatePickerDate(animal.dateOfBirth),
    dateOfDeath: DateHelper.isoToDatePickerDate(animal.dateOfDeath),
    deathComment: animal.deathComment ?? '',
    description: animal.description ?? '',
    personalNotes: animal.label ?? '',
  };
}

/**
 * Only null and undefined become an empty text, so a latitude of 0 is kept as "0". Whether the
 * deployment is closed is not among the values; the dialog sets that itself.
 */
export function valuesOfDeployment(deployment: DeploymentDto): Partial<DeploymentFormValue> {
  return {
    collarId: deployment.collarId ?? null,
    startDate: DateHelper.isoToDatePickerDate(deployment.startDate),
    age: deployment.age ?? null,
    weight: String(deployment.weight ?? ''),
    latitude: String(deployment.startLatitude ?? ''),
    longitude: String(deployment.startLongitude ?? ''),
    deployPerson: deployment.startPerson ?? '',
    deployComment: deployment.comment ?? '',
    endDate: DateHelper.isoToDatePickerDate(deployment.endDate),
    endType: deployment.endType ?? null,
    endLatitude: String(deployment.endLatitude ?? ''),
    endLongitude: String(deployment.endLongitude ?? ''),
    endPerson: deployment.endPerson ?? '',
  };
}
