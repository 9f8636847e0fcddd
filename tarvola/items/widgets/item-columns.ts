/*
 * Holds ready-made column definitions for tables of animals and devices, so that lists agree on
 * headers, formatting and export. A column names the field it reads and, where the raw value is
 * not fit to show, functions that derive a text from the whole row. The closing satisfies clause
 * checks each entry against ItemColumn yet keeps the exact keys, so a misspelt column name fails
 * to compile.
 */
import type { AnyItemDto } from '#common/records/items/any-item';
import { Translator } from '#web/shared/format/translator';
import { checkboxColumnKey, type DatatableColumn } from '#web/table/config/datatable-column';

export type ItemColumn = DatatableColumn<AnyItemDto>;

/**
 * The common trim length of the free-text columns: device name, description and personal notes.
 */
const shortText = 18;

export const mortalityStatusHint = 'Mortality Status of the recent position';

/** A cell that holds a list is exported with dashes between the entries, and searched with commas. */
export function listTexts(entries: (row: AnyItemDto) => readonly (string | undefined)[]) {
  // Screen and export share this text: the entries 'a' and 'b' give 'a - b'. An undefined entry
  // leaves an empty place between the dashes.
  const dashed = (row: AnyItemDto) => entries(row).join(' - ');
  return {
    translator: dashed,
    csvTranslator: dashed,
    // The same two entries give 'a,b' here. Sorting is switched off for such columns.
    searchString: (row: AnyItemDto) => entries(row).join(','),
    disableSort: true,
  };
}

/** The columns that several lists of items share. Each list gives them its own `columnId`. */
export const itemColumns = {
  tickBox: {
    fieldName: checkboxColumnKey,
    headerHoverText: 'Select All',
    component: { name: 'DatatableCheckboxComponent' },
    sticky: 'start',
    disableSort: true,
    disableCsvExport: true,
  },
  deviceId: { fieldName: 'id', sticky: 'startAfterCheckbox', compactModeSize: 7 },
  deviceName: { fieldName: 'name', trim: shortText },
  animalName: { fieldName: 'name', headerName: 'Animal Name', sticky: 'startAfterCheckbox' },
  description: { fieldName: 'description', trim: shortText },
  personalNotes: { fieldName: 'label', headerName: 'Personal Notes', trim: shortText },
  sex: { fieldName: 'animalSex', headerName: 'Sex', translator: (row) => Translator.animalSex(row.animalSex) },
  comType: {
    fieldName: 'comType',
    headerHoverText: 'Communication Type',
    translator: (row) => Translator.comType(row.comType),
  },
  comId: { fieldName: 'comId', headerName: 'Com ID', headerHoverText: 'Communication ID', hide: true },
  lastReception: {
    fieldName: 'lastReception',
    headerName: 'Last Reception [UTC]',
    headerHoverText: 'Last Reception (Universal time coordinated)',
    // The formatted text is for reading. Sorting goes by the separate sortValue below, so the
    // order does not depend on how the date is written.
    translator: (row) => Translator.utcDate(row.lastReception),
    sortValue: (row) => Translator.dateSortValue(row.lastReception),
  },
  mainVoltage: {
    fieldName: 'lastPositionMainVoltage',
    headerName: 'Main [V]',
    headerHoverText: 'Last Main Battery Voltage [V]',
  },
  users: {
    fieldName: 'shares',
    headerName: 'Users',
    component: { name: 'DatatableUsersCountComponent', input: { row: (row) => row } },
    ...listTexts(({ shares }) => (shares ?? []).map(({ email, role }) => `${email} as ${role}`)),
  },
  role: { fieldName: 'role', headerHoverText: 'Own user role', translator: (row) => Translator.role(row.role) },
  networkStatus: {
    fieldName: 'networkStatus',
    // Needs two fields of the row, the status and the flag for a requested change, so the cell
    // cannot be derived from fieldName alone.
    translator: (row) => Translator.networkStatus(row.networkStatus, row.airtimeNetworkStatusChangeRequested),
  },
  airtimeOwner: {
    fieldName: 'airtimeOwnerNames',
    headerName: 'Airtime Owner',
    // The cell lists the names and the hover text the e-mail addresses. The optional call gives
    // undefined, not an error, for a row without owners.
    translator: (row) => row.airtimeOwnerNames?.join(', '),
    cellHoverText: (row) => row.airtimeOwnerEmails?.join(', '),
  },
  dataPlan: { fieldName: 'dataPlan', translator: (row) => Translator.dataPlan(row.dataPlan) },
} satisfies Record<string, ItemColumn>;
