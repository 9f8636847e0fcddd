/*
 * Turns the form's values into the deployment and the animal that the dialog hands back. It needs
 * the raw value, since disabled controls are read here, too. The deployment is built first,
 * because a new animal includes it.
 */
import type { AnimalDto } from '#common/records/items/animal';
import type { NewDeploymentDto } from '#common/records/items/deployment';
import { optionalNumber } from '#web/shared/forms/optional-number';
import type { AnimalDeploymentData, AnimalDeploymentResult } from '../animal-deployment';
import { dayEnd, dayStart } from './date-rules';
import { type DeploymentFormValue, newAnimalId } from './deployment-form';

/** `stored` is the given or chosen animal; without one, the animal is new. */
export function deploymentResult(
  data: AnimalDeploymentData,
  value: DeploymentFormValue,
  stored: AnimalDto | undefined,
): AnimalDeploymentResult | undefined {
  // The collar control stays empty when the opener has given a collar, whose id is then used.
  const collarId = value.collarId ?? data.collar?.id;
  const startDate = dayStart(value.startDate);
  if (collarId === undefined || !startDate) return undefined;

  // An open deployment names these too, without a value: they may have had one.
  const end = value.closeDeployment ? value : undefined;
  const deployment: NewDeploymentDto = {
    id: data.deployment?.id,
    collarId,
    animalId: stored?.id ?? newAnimalId,
    animalName: value.name,
    startDate,
    comment: value.deployComment,
    age: value.age ?? undefined,
    weight: optionalNumber(value.weight),
    startLatitude: optionalNumber(value.latitude),
    startLongitude: optionalNumber(value.longitude),
    startPerson: value.deployPerson,
    endDate: end && dayEnd(end.endDate),
    endType: end?.endType ?? undefined,
    endLatitude: end && optionalNumber(end.endLatitude),
    endLongitude: end && optionalNumber(end.endLongitude),
    endPerson: end?.endPerson,
  };
  // The stored animal comes first, so that its other properties survive and the entered ones
  // replace the old. For a reader only the label and the colour are replaced. A new animal has no
  // role and takes all the fields.
  const animal = {
    ...(stored ?? { deployments: [deployment] }),
    label: value.personalNotes,
    colorRgbCode: value.selectedColor ?? undefined,
    ...(stored?.role !== 'READER' && {
      name: value.name,
      description: value.description,
      deathComment: value.deathComment,
      animalSex: value.sex ?? undefined,
      dateOfBirth: dayStart(value.dateOfBirth),
      dateOfDeath: dayStart(value.dateOfDeath),
      animalSpeciesId: value.species?.id,
    }),
  };
  return { type: data.type, animal, deployment, applyCollarRoles: value.shareWithCollarUsers };
}
