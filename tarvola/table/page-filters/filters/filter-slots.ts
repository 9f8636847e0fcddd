/*
 * Describes each page filter as data: which component draws it, which inputs tie it to fields of
 * the shared form, and under what conditions it is offered. The helpers derive the field names
 * from one base name or a time axis, so they have to match those that `createFilterForm` sets up.
 * The values stay in the form, and slots that name the same fields, such as `scts` and `utc-trap`,
 * therefore show and change the same filter.
 */
import type { Type } from '@angular/core';
import type { FilterItem } from '../../filter-controls/filter-item';
import { FilterBaseComponent } from '../base/filter-base.component';
import { FilterOptionLists } from '../filter-option-lists';
import { FilterTitle } from '../filter-title';
import { CoordinatesFilterComponent } from '../inputs/coordinates-filter/coordinates-filter.component';
import { DeviceIdsFilterComponent } from '../inputs/device-ids-filter/device-ids-filter.component';
import { InputSearchFilterComponent } from '../inputs/input-search-filter/input-search-filter.component';
import { LastXRecordsFilterComponent } from '../inputs/last-x-records-filter/last-x-records-filter.component';
import type { TimeAxis } from '../request/page-filter-state';
import { MapFixTypeFilterComponent } from '../selections/map-fix-type-filter/map-fix-type-filter.component';
import { MultiSelectChipFilterComponent } from '../selections/multi-select-chip-filter/multi-select-chip-filter.component';
import { MultiSelectFilterComponent } from '../selections/multi-select-filter/multi-select-filter.component';
import { SingleDropdownFilterComponent } from '../selections/single-dropdown-filter/single-dropdown-filter.component';
import { DeployedOnlyFilterComponent } from '../switches/deployed-only-filter.component';
import { InvalidPositionsFilterComponent } from '../switches/invalid-positions-filter.component';
import { ShowSystemLogFilterComponent } from '../switches/show-system-log-filter.component';
import { SyncedDataFilterComponent } from '../switches/synced-data-filter.component';
import { LastReceptionFilterComponent } from '../time/last-reception-filter/last-reception-filter.component';
import { UtcFilterComponent } from '../time/utc-filter/utc-filter.component';
import { timeAxisFields } from './filter-form';

/**
 * The flags and `hostItems` only state a wish; whoever draws the slots has to read them and act on
 * them.
 */
export interface FilterSlot {
  component: Type<FilterBaseComponent>;
  /**
   * Keyed by the component's input names. The type accepts any key, so the compiler does not
   * notice a misspelled one. Apart from titles, lists and flags, the values are names of form
   * fields, not their contents.
   */
  inputs: Record<string, unknown>;
  /** The host's list that the filter offers. */
  hostItems?: 'itemList' | 'groupsList';
  /**
   * Left out means no restriction. `downloadTs` sets both this and `localOnly`, so both conditions
   * apply to it.
   */
  desktopOnly?: boolean;
  /** Shown only while "Local" is on. */
  localOnly?: boolean;
}

/**
 * For 'species' this gives `controlName` "species" and `filterEnableControl`
 * "speciesFilterEnabled". Extra inputs come last and win over the derived ones. For 'coordinates'
 * and 'lastReception' the form has only the enabling field; a read of the bare name gives
 * undefined and a write does nothing, as the values sit in fields of their own.
 */
function slot(component: Type<FilterBaseComponent>, title: FilterTitle, field: string, inputs = {}): FilterSlot {
  return { component, inputs: { title, controlName: field, filterEnableControl: `${field}FilterEnabled`, ...inputs } };
}

/**
 * An array is a fixed list and becomes an input at once. A string names a list that only the host
 * knows: 'groupsList' ends up in `hostItems`, and `availableFilterItems` stays unset until the
 * host's list is supplied. An empty array still counts as a fixed list.
 */
function chips(title: FilterTitle, field: string, items: FilterItem[] | FilterSlot['hostItems']): FilterSlot {
  return Array.isArray(items)
    ? slot(MultiSelectChipFilterComponent, title, field, { availableFilterItems: items })
    : { ...slot(MultiSelectChipFilterComponent, title, field), hostItems: items };
}

/**
 * Takes all field names from the axis: 'dts' gives "dtsFilterEnabled", "dtsMode", "dtsFrom",
 * "dtsLmtFrom" and so on. The title is independent of the axis, which lets two slots present one
 * axis under different titles. Extra inputs are spread last and override the names.
 */
function time(title: FilterTitle, axis: TimeAxis, inputs = {}): FilterSlot {
  return { component: UtcFilterComponent, inputs: { title, ...timeAxisFields(axis), ...inputs } };
}

/** In the order in which the panel shows them. */
export const filterSlots = {
  deviceIds: slot(DeviceIdsFilterComponent, FilterTitle.DEVICE_ID, 'deviceIds'),
  species: chips(FilterTitle.SPECIES, 'species', 'itemList'),
  networkStatus: chips(FilterTitle.NETWORK_STATUS, 'networkStatus', FilterOptionLists.networkStatusFilterList),
  collarAttached: slot(SingleDropdownFilterComponent, FilterTitle.COLLAR_ATTACHED, 'collarAttached'),
  utc: time(FilterTitle.UTC, 'utc'),
  lastReceptionDate: slot(LastReceptionFilterComponent, FilterTitle.LAST_RECEPTION, 'lastReception', {
    utcFrom: 'lastReceptionDate',
    recentUnit: 'lastReceptionUnit',
  }),
  lastXRecords: slot(LastXRecordsFilterComponent, FilterTitle.LAST_X_RECORDS, 'lastXRecords'),
  mapFixType: slot(MapFixTypeFilterComponent, FilterTitle.FIX_TYPE, 'mapFixType'),
  scts: time(FilterTitle.SCTS, 'scts'),
  // A trap event's acquisition time is the time at which it was received.
  'utc-trap': time(FilterTitle.UTC, 'scts', { isLocalTimeFilterVisible: true }),
  latitude: slot(CoordinatesFilterComponent, FilterTitle.COORDINATES, 'coordinates'),
  origin: chips(FilterTitle.ORIGIN, 'origin', FilterOptionLists.originFilterList),
  sex: chips(FilterTitle.SEX, 'sex', FilterOptionLists.sexFilterList),
  fixType: chips(FilterTitle.FIX_TYPE, 'fixType', FilterOptionLists.fixTypeFilterList),
  mortalityStatus: chips(FilterTitle.MORTALITY_STATUS, 'mortalityStatus', FilterOptionLists.mortalityStatusFilterList),
  vfStatus: slot(SingleDropdownFilterComponent, FilterTitle.VF_STATUS, 'vfEntered'),
  mortalityType: slot(MultiSelectFilterComponent, FilterTitle.MORTALITY_TYPE, 'mortalityType'),
  description: slot(MultiSelectFilterComponent, FilterTitle.EVENT, 'description'),
  groups: chips(FilterTitle.GROUPS, 'groups', 'groupsList'),
  animalName: slot(InputSearchFilterComponent, FilterTitle.ANIMAL_NAME, 'animalName'),
  invalidPositions: {
    component: InvalidPositionsFilterComponent,
    inputs: { title: FilterTitle.HIDE_INVALID_POSITIONS },
  },
  localData: { component: SyncedDataFilterComponent, inputs: { title: FilterTitle.ONLY_LOCAL }, desktopOnly: true },
  downloadTs: { ...time(FilterTitle.DOWNLOAD_TS, 'dts'), desktopOnly: true, localOnly: true },
  showSystemLog: {
    component: ShowSystemLogFilterComponent,
    inputs: { title: FilterTitle.SHOW_SYSTEM_LOG },
    desktopOnly: true,
  },
  deviceType: chips(FilterTitle.DEVICE_TYPE, 'deviceType', 'itemList'),
  comType: chips(FilterTitle.COM_TYPE, 'comType', FilterOptionLists.comTypeFilterList),
  deployedOnly: slot(DeployedOnlyFilterComponent, FilterTitle.DEPLOYED_ONLY, 'deployedOnly'),
} satisfies Record<string, FilterSlot>;
