/*
 * Builds the table columns for the data that a terminal holds of each collar, one for telemetry
 * and one for each event type. A column combines two sources: the terminal's own entry, which
 * tells what is stored, and the download state from the stateOf callback, which tells what has
 * been fetched. The shared marks turn that state into colour, loading sign and warning. Opening
 * the downloaded events is left to the view callback.
 */
import type { DeviceDataType } from '#common/records/enumerations/connection';
import type { DatatableColumn, DatatableColumnIcon } from '#web/table/config/datatable-column';
import { eventTableTitle, uncountedMortalityHint } from '../../download/data-kinds';
import type { DataState } from '../../download/download-state';
import type { CollarRow } from '../terminal-view';

/**
 * Returns undefined when no download is known for that collar and type.
 */
type StateOf = (row: CollarRow, dataType: DataState['dataType']) => DataState | undefined;
type Column = DatatableColumn<CollarRow>;

/**
 * The header text names the records in full, while the column header is kept short.
 */
const eventColumns: readonly [dataType: DeviceDataType, fieldName: string, header: string, records: string][] = [
  ['POSITION', 'positionsCount', 'Positions', 'Positions'],
  ['ACTIVITY', 'activitiesCount', 'Activities', 'Activities'],
  ['MORTALITY', 'mortalitiesCount', 'Mortalities', 'Mortality Events'],
  ['MORTALITY_IMPLANT', 'mitsCount', 'MITs', 'Mortality Implant Events'],
  ['PROXIMITY', 'proxCount', 'Prox', 'Proximity Events'],
  ['SEPARATION', 'sepsCount', 'SEPs', 'Separation Events'],
  ['VAGINAL_IMPLANT', 'vitsCount', 'VITs', 'Vaginal Implant Events'],
  ['COLLAR_LOGS', 'logsCount', 'Logs', 'Collar Log Events'],
];

/** Mortality events are asked for blindly, so there may have been none. */
function isDownloaded(state: DataState | undefined): boolean {
  // For other types a read time is enough. A mortality read with amount 0 or none is not marked as
  // downloaded, so it gets neither the success colour nor the view icon.
  return state?.latestRead !== undefined && (state.dataType !== 'MORTALITY' || Boolean(state.amount));
}

/** How a cell shows that its download waits, runs, has succeeded or has failed. */
function downloadMarks(state: (row: CollarRow) => ReturnType<StateOf>, ...icons: DatatableColumnIcon<CollarRow>[]) {
  // A warning takes precedence over an error when both are set.
  const failure = (row: CollarRow) => state(row)?.warn ?? state(row)?.error;
  return {
    cellStyle: (row) => (isDownloaded(state(row)) ? { 'background-color': 'var(--color-success-fill)' } : undefined),
    // Any state counts as loading until it has a read time or an error, which covers waiting as
    // well as running downloads. A warning alone does not end it.
    isLoading: (row) => state(row) !== undefined && !state(row)?.latestRead && !state(row)?.error,
    icons: [...icons, { matIcon: 'warning', color: 'warn', hoverText: failure, doHide: (row) => !failure(row) }],
  } satisfies Partial<Column>;
}

function telemetryColumn(stateOf: StateOf): Column {
  const state = (row: CollarRow) => stateOf(row, 'TELEMETRY');
  return {
    fieldName: 'telemetryText',
    headerName: 'Telemetry',
    headerHoverText: 'Telemetry stored on the terminal',
    translator: ({ terminalItem }) => (terminalItem.parameterDataList ? 'Available' : '-'),
    cellHoverText: (row) => {
      if (isDownloaded(state(row))) return 'Downloaded';
      return row.terminalItem.parameterDataList ? undefined : 'No telemetry stored on the terminal';
    },
    ...downloadMarks(state),
  };
}

/** Each cell shows the size that the terminal holds, and after a download the number of records received. */
export function dataColumns(stateOf: StateOf, view: (row: CollarRow, dataType: DeviceDataType) => void): Column[] {
  const columns = eventColumns.map(([dataType, fieldName, headerName, records]): Column => {
    const isMortality = dataType === 'MORTALITY';
    const state = (row: CollarRow) => stateOf(row, dataType);
    // Undefined when the terminal lists no data of this type.
    const held = ({ terminalItem }: CollarRow) => terminalItem.availableData?.find(({ type }) => type === dataType);
    return {
      fieldName,
      headerName,
      headerHoverText: `${records} stored on the terminal`,
      // Sorting uses the raw amount where there is one, since displayed amounts can carry
      // different units: 2 MB would otherwise sort below 900 kB. Mortality has only the received
      // number to sort by.
      sortValue: (row) => (isMortality ? state(row)?.amount : (held(row)?.rawAmount ?? held(row)?.amount)) ?? 0,
      translator: (row) => {
        // With 12 and unit "kB" held, the cell shows "12kB"; once a finished read reports 340
        // records it shows "340". A read without a count falls back to the held size.
        const received = state(row)?.latestRead ? state(row)?.amount : undefined;
        if (received !== undefined) return String(received);
        // A question mark means not asked yet, and 0 means asked with nothing counted.
        if (isMortality) return state(row)?.latestRead ? '0' : '?';
        const { amount, unit = '' } = held(row) ?? {};
        return amount ? `${amount}${unit}` : '0';
      },
      cellHoverText: (row) => (isMortality && !state(row)?.latestRead ? uncountedMortalityHint : undefined),
      ...downloadMarks(state, {
        matIcon: 'visibility',
        hoverText: () => `View in ${eventTableTitle(dataType)} table`,
        doHide: (row) => !isDownloaded(state(row)),
        onClick: (row) => view(row, dataType),
      }),
    };
  });
  return [telemetryColumn(stateOf), ...columns];
}
