/*
 * Builds the filters of the animal table, which test rows in the browser. Options are read once
 * when the list is built, while deployment is asked for each row, so a new species shows up only
 * in a newly built list.
 */
import { AnimalSex } from '#common/records/enumerations/item';
import type { AnimalDto } from '#common/records/items/animal';
import { Translator } from '#web/shared/format/translator';
import type { DatatableFilter } from '#web/table/filters/datatable-filter';
import type { DatatableFilterOption } from '#web/table/filters/filter-values';
import {
  choiceFilter,
  deviceIdFilter,
  enumOptions,
  groupsFilter,
  type ItemFilterSources,
  lastReceptionFilter,
  mortalityFilter,
} from './common-filters';

/**
 * The last option carries undefined as its item, to stand for animals without a sex.
 */
const sexOptions = [...enumOptions(Object.values(AnimalSex)), { label: 'Undefined', item: undefined }];

export function animalDatatableFilters(
  sources: ItemFilterSources & { speciesOptions: () => readonly DatatableFilterOption[] },
): DatatableFilter<AnimalDto>[] {
  // An animal has the ids of all its deployments, and none if it has no deployments.
  return [
    deviceIdFilter(({ deployments }) => (deployments ?? []).map(({ collarId }) => collarId)),
    choiceFilter('Species', sources.speciesOptions(), (animal) => animal.animalSpeciesId),
    {
      title: 'Collar Attached',
      type: 'single-select',
      options: [
        { label: 'Yes', item: true },
        { label: 'No', item: false },
      ],
      filter: ({ id }, isAttached) => sources.isDeployed(id) === isAttached,
    },
    lastReceptionFilter(),
    choiceFilter('Sex', sexOptions, (animal) => animal.animalSex),
    mortalityFilter<AnimalDto>(Translator.animalMortalityStatus),
    groupsFilter(sources),
  ];
}
