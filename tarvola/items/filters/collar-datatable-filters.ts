/*
 * Builds the filters of the collar table, which test rows in the browser. Most come from helpers
 * shared with the animal table; the network status has its own test, because one of its options
 * looks at a different field.
 */
import { ComType } from '#common/records/enumerations/airtime';
import type { CollarDto } from '#common/records/items/device';
import { Translator } from '#web/shared/format/translator';
import type { DatatableFilter } from '#web/table/filters/datatable-filter';
import {
  choiceFilter,
  deviceIdFilter,
  enumOptions,
  groupsFilter,
  type ItemFilterSources,
  lastReceptionFilter,
  mortalityFilter,
  namedOptions,
} from './common-filters';

/**
 * A marker of this filter only, never compared with the stored status.
 */
const changeRequested = 'changeRequested';

function hasNetworkStatus(
  { networkStatus, airtimeNetworkStatusChangeRequested: requested }: CollarDto,
  value: unknown,
) {
  // A collar that is ACTIVATED with a requested DEACTIVATED matches both 'ACTIVATED' and the
  // marker.
  return value === changeRequested ? requested === 'ACTIVATED' || requested === 'DEACTIVATED' : value === networkStatus;
}

export function collarDatatableFilters(
  sources: ItemFilterSources & { deviceTypeNames: () => readonly string[] },
): DatatableFilter<CollarDto>[] {
  return [
    deviceIdFilter(({ id }) => [id]),
    {
      title: 'Network Status',
      type: 'multi-select',
      options: [...enumOptions(['ACTIVATED', 'DEACTIVATED']), { label: 'Change Requested', item: changeRequested }],
      // One matching choice is enough, so several choices widen the result.
      filter: (collar, chosen) => chosen.some((value) => hasNetworkStatus(collar, value)),
    },
    lastReceptionFilter(),
    mortalityFilter((collar) => Translator.mortalityStatusShort(collar.lastPositionMortalityStatus)),
    groupsFilter(sources),
    choiceFilter('Device Type', namedOptions(sources.deviceTypeNames()), (collar) => collar.deviceTypeCustomerName),
    choiceFilter('Com Type', enumOptions(Object.values(ComType)), (collar) => collar.comType),
    { title: 'Deployed Only', type: 'boolean', filter: ({ id }, isOn) => !isOn || sources.isDeployed(id) },
  ];
}
