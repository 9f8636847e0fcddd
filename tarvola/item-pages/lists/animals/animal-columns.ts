/*
 * Defines the columns of the animal list, many of which show a value of the animal's recent
 * deployment instead of the animal itself. Small helpers turn a reader of one value into the
 * translator and sort parts of a column, and the exported function joins these columns with the
 * shared ones.
 */
import { inject } from '@angular/core';
import type { AnimalDto } from '#common/records/items/animal';
import type { DeploymentDto } from '#common/records/items/deployment';
import { recentDeployment } from '#web/items/deployments/deployment-dates';
import { AnimalSpeciesService } from '#web/items/item/animal-species.service';
import { type ItemColumn, itemColumns, listTexts, mortalityStatusHint } from '#web/items/widgets/item-columns';
import { Translator } from '#web/shared/format/translator';
import { ItemColumnsService } from '../shared/item-columns.service';
import type { RowRequests } from '../shared/row-requests';

/**
 * Lifts a reader of a deployment to a reader of an animal. An animal without a recent deployment
 * gives undefined, and the reader is not called.
 */
const ofRecent =
  <Value>(read: (deployment: DeploymentDto) => Value) =>
  (animal: AnimalDto) => {
    const deployment = recentDeployment(animal.deployments);
    return deployment && read(deployment);
  };

/**
 * Text and sort value come from the same reader, so a column sorts by the very date that it shows.
 */
const day = (read: (animal: AnimalDto) => string | undefined) => ({
  translator: (animal: AnimalDto) => Translator.utcDateWithoutTime(read(animal)),
  sortValue: (animal: AnimalDto) => Translator.dateSortValue(read(animal)),
});

/**
 * The end is part of the field name: "start" reads startLatitude and startLongitude.
 */
const coordinates = (end: 'start' | 'end') => ({
  headerHoverText: `Deployment ${end} Lat/Lon`,
  disableSort: true,
  translator: ofRecent((deployment) => {
    const [latitude, longitude] = [deployment[`${end}Latitude`], deployment[`${end}Longitude`]];
    // The loose comparison catches null and undefined but keeps 0, a valid coordinate. For
    // example, 47.1 and 8.5 become "47.10000, 8.50000", while one missing half empties the cell.
    return latitude == null || longitude == null ? '' : `${latitude.toFixed(5)}, ${longitude.toFixed(5)}`;
  }),
});

const weight = ofRecent((deployment) => deployment.weight);

/** All hidden at first. A field name that starts with "deployments," only keeps its column apart from the others. */
const lifeColumns: ItemColumn[] = [
  {
    columnId: 18,
    fieldName: 'deployments,creationTimestamp',
    headerName: 'Deployment Start',
    ...day(ofRecent(({ startDate }) => startDate)),
  },
  {
    columnId: 19,
    fieldName: 'deployments,updateTimestamp',
    headerName: 'Deployment End',
    ...day(ofRecent(({ endDate }) => endDate)),
  },
  {
    columnId: 20,
    fieldName: 'deployments,positionCount',
    headerName: 'Weight (kg)',
    translator: weight,
    // An animal without a weight sorts as 0, whereas its cell stays without a value.
    sortValue: (animal) => weight(animal) ?? 0,
  },
  {
    columnId: 21,
    fieldName: 'deployments,animalSex',
    headerName: 'Age',
    headerHoverText: 'Age at deployment start',
    translator: ofRecent(({ age }) => Translator.deploymentAge(age)),
    disableSort: true,
  },
  { columnId: 22, fieldName: 'dateOfBirth', headerName: 'Date of Birth', ...day((animal) => animal.dateOfBirth) },
  { columnId: 23, fieldName: 'dateOfDeath', headerName: 'Date of Death', ...day((animal) => animal.dateOfDeath) },
  {
    columnId: 24,
    fieldName: 'deployments,distanceLastPosition',
    headerName: 'Start Coordinates',
    ...coordinates('start'),
  },
  { columnId: 25, fieldName: 'deployments,accessOnlyFromCollar', headerName: 'End Coordinates', ...coordinates('end') },
  {
    columnId: 26,
    fieldName: 'deployments,description',
    headerName: 'Deploy On Person',
    translator: ofRecent(({ startPerson }) => startPerson),
  },
  {
    columnId: 27,
    fieldName: 'deployments,label',
    headerName: 'Deploy Off Person',
    translator: ofRecent(({ endPerson }) => endPerson),
  },
  { columnId: 28, fieldName: 'deathComment', trim: 18 },
  {
    columnId: 29,
    fieldName: 'deployments,animalSpeciesId',
    headerName: 'Deployment End Type',
    translator: ofRecent(({ endType }) => Translator.deploymentEndType(endType)),
    disableSort: true,
  },
];

/**
 * Needs an injection context, as it injects services. The ids are independent of the order: the
 * species has id 17 but stands fourth. A new column needs an id that is not taken yet, here or
 * among the life columns.
 */
export function animalColumns(requests: RowRequests): ItemColumn[] {
  const columns = inject(ItemColumnsService);
  const species = inject(AnimalSpeciesService).speciesMap.animal;
  return [
    { ...itemColumns.tickBox, columnId: 0 },
    { ...itemColumns.animalName, columnId: 1 },
    { ...columns.color('animal', 'colorRgbCode'), columnId: 2 },
    {
      columnId: 17,
      fieldName: 'animalSpeciesId',
      headerName: 'Species',
      // Looked up by the animal's id, not by a species id. The map is read at each call, so a
      // species that arrives later is found then.
      translator: ({ id }) => species().get(id)?.english,
    },
    { ...itemColumns.description, columnId: 3 },
    { ...itemColumns.personalNotes, columnId: 4 },
    { ...itemColumns.sex, columnId: 5 },
    { ...columns.currentCollar, columnId: 6 },
    { ...itemColumns.lastReception, columnId: 7 },
    { ...columns.localLastReception, columnId: 12 },
    {
      columnId: 14,
      fieldName: 'lastPosition.mortalityStatus',
      headerName: 'Status',
      headerHoverText: mortalityStatusHint,
      translator: Translator.animalMortalityStatus,
    },
    { ...itemColumns.users, columnId: 15, ...listTexts(({ shares }) => (shares ?? []).map(({ email }) => email)) },
    { ...columns.groups('animal'), columnId: 8 },
    {
      columnId: 9,
      fieldName: 'creationTimestamp',
      headerName: 'Creation Date',
      // Cuts "2021-03-04T10:15:00" down to "2021-03-04".
      translator: (animal) => animal.creationTimestamp?.split('T')[0],
      // Sorting is given the whole timestamp, not the shortened text.
      sortValue: (animal) => Translator.dateSortValue(animal.creationTimestamp),
      hide: true,
    },
    { ...columns.role(requests.getRequestedShare), columnId: 16 },
    ...lifeColumns.map((column) => ({ ...column, hide: true })),
  ];
}
