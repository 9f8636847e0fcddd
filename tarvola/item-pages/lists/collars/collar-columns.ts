/*
 * Builds the list of columns for the collar table and returns it as a signal. The list is put
 * together once, and the signal then only decides whether the Esri column belongs to it. Shared
 * definitions are spread first and refined by the keys after them, while the Movebank and drop-off
 * columns come from helpers that inject services of their own. Because of these injections,
 * `collarColumns` has to run in an injection context, such as a field initializer of a component.
 * Changes made in the Esri and Synchronize cells go to `CollarSwitchesService`, those in the
 * Movebank cell to `MovebankService`.
 */
import { computed, inject, type Signal } from '@angular/core';
import type { CollarDto } from '#common/records/items/device';
import { AnimalSpeciesService } from '#web/items/item/animal-species.service';
import { ItemService } from '#web/items/item/item.service';
import { MovebankService } from '#web/items/movebank/movebank.service';
import { type ItemColumn, itemColumns, mortalityStatusHint } from '#web/items/widgets/item-columns';
import { EsriService } from '#web/map/esri/esri.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { Translator } from '#web/shared/format/translator';
import type { DatatableColumnToggle } from '#web/table/config/datatable-column';
import { DropoffStringComponent } from '../../details/drop-off-string/drop-off-string.component';
import { isReader } from '../shared/item-actions.service';
import { ItemColumnsService } from '../shared/item-columns.service';
import type { RowRequests } from '../shared/row-requests';
import { CollarSwitchesService } from './collar-switches.service';

const syncHint = 'Auto upload new data to Tarvola Web';

/**
 * Gives both switch columns the same rule for readers: the toggle is disabled and the hover text
 * says which role is needed, instead of showing the column's own hint. The result is spread into a
 * column, which still supplies its own `translator` for the on or off state.
 */
function managersSwitch(hint: string, onToggle: DatatableColumnToggle<CollarDto>['onToggle']) {
  const hoverText = (row: CollarDto) => (isReader(row) ? 'Need manager role to edit' : hint);
  return { disableStandardSearch: true, toggle: { onToggle, isDisabled: isReader, hoverText } };
}

/**
 * Latitude comes first, to match the LAT/LON of the header. When one of the two is missing the
 * text is empty, so that half a position is never shown.
 */
function recentPosition({ lastPositionLatitude: latitude, lastPositionLongitude: longitude }: CollarDto): string {
  return latitude && longitude ? [latitude, longitude].map(Translator.trimLatLonDecimals).join('/') : '';
}

function movebankColumn(): ItemColumn {
  const movebank = inject(MovebankService);
  return {
    fieldName: 'id,id',
    headerName: 'Movebank',
    headerHoverText: 'To be able to add collars to Movebank, first add your Movebank account in the preferences',
    hide: true,
    disableSort: true,
    disableStandardSearch: true,
    // The cell is a component, so the export needs a text of its own: 'true' or 'false'. A collar
    // without an entry in the map is written as 'false'.
    csvTranslator: ({ id }) => String(movebank.enabledMap().get(id) ?? false),
    component: {
      name: 'DatatableMovebankSwitchComponent',
      input: { dataRow: (row) => row, movebankAccount: () => movebank.account() },
      output: {
        toggleMovebankDevice: ({ id, isInMovebank }) => movebank.toggleDevice(id, isInMovebank),
        syncCollarWithMovebank: ({ id }) => movebank.syncCollars([id]),
      },
    },
  };
}

/**
 * The given field serves twice: as the column's field and as the place where the row's drop-off id
 * is read. The caller adds the `columnId` and the headers.
 */
function dropOffColumn(fieldName: 'internalDropOffId' | 'externalDropOffId'): ItemColumn {
  const dialogService = inject(DialogService);
  const dropOffs = inject(ItemService).idMap.dropOff;
  // NaN takes the place of a missing id, so that the lookup has a numeric key that matches no real
  // drop-off. The map is read at each call, so the icon goes by its current content.
  const dropOffOf = (row: CollarDto) => dropOffs().get(row[fieldName] ?? NaN);
  return {
    fieldName,
    compactModeSize: 7,
    hide: true,
    icons: [
      {
        matIcon: 'devices_other',
        color: 'accent',
        // The icon has three states. Without an id it is hidden; with an id that is not in the map
        // it is shown but disabled, and the hover text speaks of lacking permissions; with a known
        // drop-off it can be clicked. `onClick` relies on this and passes the lookup result on
        // without a test.
        doHide: (row) => !row[fieldName],
        doDisable: (row) => !dropOffOf(row),
        hoverText: (row) => (dropOffOf(row) ? 'Show Drop Off info' : 'No Drop Off permissions'),
        onClick: (row) => dialogService.open(DropoffStringComponent, { data: dropOffOf(row) }),
      },
    ],
  };
}

/** "Esri" is among them only while the forwarding project has an address. */
export function collarColumns(requests: RowRequests): Signal<ItemColumn[]> {
  const columns = inject(ItemColumnsService);
  const switches = inject(CollarSwitchesService);
  const species = inject(AnimalSpeciesService).speciesMap.collar;
  const esriUrl = inject(EsriService).url;

  // Held in a constant of its own because the filter at the end finds this column by object
  // identity. A copy spread into the list would no longer be recognised there.
  const esri: ItemColumn = {
    columnId: 28,
    fieldName: 'esriForwardingStatus',
    headerName: 'Esri',
    // Turns the status into the boolean of the switch: just 'ON' counts as on, and a missing
    // status as off. `CollarSwitchesService` writes the same 'ON' after a successful change.
    translator: (row) => row.esriForwardingStatus === 'ON',
    ...managersSwitch('Activate Esri Forwarding', (row, isOn) => switches.onToggleEsri(row, isOn)),
  };
  // The order here is not the order of the ids: 15 stands between 8 and 9, and 28 between 22 and
  // 23. The ids are distinct, so a new column needs a number that is not yet taken. `columnId`
  // follows the spread, so it wins over one in the shared definition.
  const all: ItemColumn[] = [
    { ...itemColumns.tickBox, columnId: 0 },
    { ...itemColumns.deviceId, columnId: 1, headerName: 'Collar ID' },
    { ...itemColumns.deviceName, columnId: 2, headerName: 'Collar Name' },
    { ...columns.color('collar', 'colorRgbCode'), columnId: 3, disableSort: true },
    { ...itemColumns.description, columnId: 4 },
    { ...itemColumns.personalNotes, columnId: 5 },
    { ...itemColumns.comType, columnId: 6 },
    { ...itemColumns.comId, columnId: 7 },
    { ...itemColumns.lastReception, columnId: 8 },
    { ...columns.localLastReception, columnId: 15 },
    {
      columnId: 9,
      fieldName: 'positionCount',
      headerName: 'Pos Count',
      headerHoverText: 'Total position count',
      compactModeSize: 5,
    },
    { ...itemColumns.mainVoltage, columnId: 20 },
    {
      columnId: 19,
      fieldName: 'lastPositionBackupVoltage',
      headerName: 'Beacon [V]',
      headerHoverText: 'Last Backup Battery Voltage [V]',
    },
    {
      columnId: 16,
      fieldName: 'lastPositionMortalityStatus',
      headerName: 'Status',
      headerHoverText: mortalityStatusHint,
      translator: (row) => Translator.mortalityStatusShort(row.lastPositionMortalityStatus),
    },
    { ...itemColumns.users, columnId: 17 },
    { ...columns.role(requests.getRequestedShare), columnId: 29 },
    {
      columnId: 18,
      fieldName: 'distanceLastPosition',
      headerName: 'Last Distance',
      headerHoverText: 'Distance [m] between the last 2 positions',
      translator: (row) => Translator.getRoundNumber(row.distanceLastPosition),
      compactModeSize: 5,
    },
    { ...columns.groups('collar'), columnId: 10 },
    { ...columns.notifications('collar'), columnId: 14 },
    { ...columns.currentAnimal, columnId: 11 },
    {
      columnId: 32,
      fieldName: 'id,deployments',
      headerName: 'Species',
      headerHoverText: 'Species of the animal in the most recent deployment',
      // The species is looked up by the collar's id and not read from the row, so a collar without
      // an entry gives undefined.
      translator: ({ id }) => species().get(id)?.english,
    },
    { ...movebankColumn(), columnId: 12 },
    {
      columnId: 21,
      fieldName: 'lastPositionLatitude,lastPositionLongitude',
      headerName: 'Recent Position LAT/LON',
      translator: recentPosition,
    },
    {
      columnId: 22,
      fieldName: 'disableSync.desktop',
      headerName: 'Synchronize',
      headerHoverText: syncHint,
      // The record tells that syncing is off, the switch shows that it is on, hence the negation.
      // A row without `disableSync` therefore appears as switched on.
      translator: (row) => !row.disableSync,
      ...managersSwitch(syncHint, (row, isOn) => switches.onToggleSync(row, isOn)),
    },
    esri,
    { columnId: 23, fieldName: 'deviceTypeCustomerName', headerName: 'Device Type' },
    {
      columnId: 24,
      fieldName: 'beaconFrequency',
      headerName: 'Beacon [MHz]',
      headerHoverText: 'Beacon Frequency in MHz',
      translator: (row) => Translator.beaconFrequency(row.beaconFrequency),
    },
    { ...itemColumns.networkStatus, columnId: 25 },
    { ...itemColumns.airtimeOwner, columnId: 27, headerHoverText: 'Network Status' },
    { ...itemColumns.dataPlan, columnId: 26 },
    {
      ...dropOffColumn('internalDropOffId'),
      columnId: 30,
      headerName: 'Int. DO',
      headerHoverText: 'Internal Drop Off',
    },
    {
      ...dropOffColumn('externalDropOffId'),
      columnId: 31,
      headerName: 'Ext. DO',
      headerHoverText: 'External Drop Off',
    },
  ];
  // Runs again when the address changes. With an address the 32 columns are returned as the same
  // array, without one a new array of 31.
  return computed(() => (esriUrl() ? all : all.filter((column) => column !== esri)));
}
