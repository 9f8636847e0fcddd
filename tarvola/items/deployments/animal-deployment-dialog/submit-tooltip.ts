/*
 * Tells in one line why the deployment form cannot be submitted, naming invalid controls in the
 * order of the form. The dialog refuses to submit while the text is not empty.
 */
import type { AbstractControl } from '@angular/forms';
import type { DeploymentForm } from './deployment-form';

/**
 * A control without an entry, such as weight, appears under its own name.
 */
const friendlyNames: Partial<Record<string, string>> = {
  collarId: 'Select Collar',
  animalId: 'Select Animal',
  species: 'Species',
  name: 'Name',
  startDate: 'Start Deployment',
  latitude: 'Start Latitude',
  longitude: 'Start Longitude',
  endDate: 'End Deployment',
  endLatitude: 'End Latitude',
  endLongitude: 'End Longitude',
};

const listedProblems = 3;

/**
 * Gives one message for each control, with a missing value named first.
 */
function problemOf(name: string, control: AbstractControl): string {
  if (control.hasError('required')) return `${name} is required`;
  if (control.hasError('min') || control.hasError('max')) return `${name} has an invalid value`;
  return control.hasError('invalidNumericInput') ? `${name} must be a valid number` : name;
}

/** Why the form cannot be sent; empty when it can. */
export function submitTooltip(form: DeploymentForm): string {
  if (form.pristine) return 'No changes detected.';
  if (form.valid) return '';
  const problems = Object.entries(form.controls)
    .filter(([, control]) => control.invalid)
    .map(([name, control]) => problemOf(friendlyNames[name] ?? name, control));
  // A form can be not valid without an invalid control, for instance while a validation is
  // pending.
  if (problems.length === 0) return 'Please fill out all required fields correctly.';
  const more = problems.length > listedProblems ? '...' : '';
  return `Please fix the following issues: ${problems.slice(0, listedProblems).join(', ')}${more}`;
}
