/*
 * Defines the columns of the positions table, including how their values are read back from an
 * imported file. Small helpers build the parts that recur, such as number formatting, compact
 * widths, ECEF and UTM axes and satellite channels, and positionColumns joins them with the
 * standard event columns into one list of id and column pairs. The column objects are put together
 * by spreading, so the order inside them matters: a later property replaces an earlier one of the
 * same name.
 */
import { SATELLITE_CHANNELS, type SatelliteChannelField } from '#common/records/events/position';
import {
  type EventColumn,
  hidden,
  imported,
  importedNumber,
  type ImportSpec,
  redWhen,
  translated,
  withColumnIds,
} from '#web/items/events/columns/event-column';
import { StandardEventColumns } from '#web/items/events/columns/standard-event-columns';
import { Translator } from '#web/shared/format/translator';
import { CsvColumnParsers } from '#web/shared/import/csv-column-parsers';

const parsers = CsvColumnParsers;
const onlyDownloaded = '(only available for Origin "Collar" and "Terminal")';
/**
 * The id of each channel's satellite number column; the id after it belongs to the same channel's
 * C/N column. An entry of 25 thus takes 25 and 26, and 41 takes 41 and 42. The list runs parallel
 * to SATELLITE_CHANNELS by index, so a channel added there needs an entry here, with two free ids.
 */
const satelliteColumnIds = [25, 27, 29, 31, 33, 35, 37, 39, 41, 44, 46, 48];

/**
 * A missing value stays undefined instead of becoming a text. With two digits, 3.14159 becomes
 * '3.14'.
 */
const decimals = (digits: number) => (value: number | undefined) => value?.toFixed(digits);
const aligned = (compactModeSize: number) => ({ compactModeSize, compactModeFloatNumber: true });
/**
 * Returns a changed copy and leaves the given spec as it was.
 */
const optional = (spec: ImportSpec): ImportSpec => ({ ...spec, csvImport: 'optional' });

/**
 * The axis goes into the field name and both import headers: X gives ecefX, 'ECEF X[m]' and
 * 'ECEF_X [m]'. Unlike the channel columns, these are not wrapped in optional.
 */
const ecef = (axis: 'X' | 'Y' | 'Z'): EventColumn => ({
  fieldName: `ecef${axis}`,
  headerName: `ECEF ${axis} [m]`,
  hide: true,
  compactModeSize: 8,
  ...importedNumber(parsers.optionalInteger, `ECEF ${axis}[m]`, `ECEF_${axis} [m]`),
});

/**
 * For Easting this gives the field utmEasting and the hover text 'UTM easting'. No import header
 * is given here.
 */
const utm = (axis: 'Easting' | 'Northing'): EventColumn => ({
  ...translated(`utm${axis}`, Translator.trimUTMDecimals),
  headerName: axis,
  headerHoverText: `UTM ${axis.toLowerCase()}`,
  hide: true,
  compactModeSize: 8,
});

function channelColumn(
  field: SatelliteChannelField,
  headerName: string,
  tessaryXHeader: string,
  headerHoverText: string,
): EventColumn {
  // The header texts come after the spreads, so they win over anything the import spec may set
  // under the same names.
  return {
    ...translated(field, Translator.positionChannel),
    ...optional(imported(parsers.satChannel(), tessaryXHeader, parsers.satChannel())),
    headerName,
    headerHoverText,
    hide: true,
  };
}

const channelColumns = () =>
  SATELLITE_CHANNELS.flatMap((channel, index) => {
    // The first channel has index 0 and becomes 'Sat No 1' with id 25 and 'C/N 1' with id 26. The
    // tenth has index 9 and gets 44 and 45.
    const [id, number] = [satelliteColumnIds[index], index + 1];
    return [
      [id, channelColumn(`ch${channel}SatId`, `Sat No ${number}`, `Sat${number}`, 'Satellite channel number')],
      [id + 1, channelColumn(`ch${channel}SatCnr`, `C/N ${number}`, `C/N${number}`, 'Carrier-to-Noise ratio [dBHz]')],
    ] as const;
  });

/**
 * An import takes the place of a position from its ECEF coordinates alone. A local database keeps the satellite
 * channels packed into one text, by which it cannot sort.
 */
export function positionColumns(standard: StandardEventColumns, isLocal: boolean): EventColumn[] {
  // The numbers identify the columns and the order of the list is separate from them, which is why
  // 51 can follow 3. They must stay unique, also against the ids of the satellite channels. In the
  // main voltage column, the test for red looks at the raw number and not at the text: 2.998 is
  // shown as 3.00 and still counts as below 3. A missing voltage does not count as low, but 0
  // does.
  return withColumnIds([
    [0, standard.deviceId],
    [1, standard.acquisitionUtc],
    [2, hidden(standard.acquisitionLmt)],
    [3, { ...standard.sctsUtc, headerHoverText: 'Service center timestamp (Universal time coordinated)' }],
    [51, { ...standard.sctsLmt, headerHoverText: 'Service center timestamp (Local mean time)' }],
    [4, standard.origin],
    [5, { ...standard.latitude, ...aligned(4) }],
    [6, { ...standard.longitude, ...aligned(4) }],
    [7, { ...standard.altitude, compactModeSize: 5 }],
    [8, ecef('X')],
    [9, ecef('Y')],
    [10, ecef('Z')],
    [
      11,
      {
        ...translated('dop', decimals(1)),
        ...importedNumber(parsers.optionalNumber, 'Dop', 'DOP'),
        ...aligned(2),
        headerHoverText: 'Dilution of precision',
      },
    ],
    [
      12,
      {
        ...translated('fixType', Translator.fixType),
        ...imported(parsers.fixType(), 'FixType', parsers.tessaryXFixType()),
        disableSort: true,
      },
    ],
    [
      13,
      {
        fieldName: 'positionError',
        headerName: '3D Error',
        headerHoverText: `3D Error ${onlyDownloaded}`,
        hide: true,
        ...optional(importedNumber(parsers.optionalNumber, '3D Error', '3D_Error [m]')),
      },
    ],
    [
      14,
      {
        fieldName: 'satCount',
        headerName: 'Sats Used',
        headerHoverText: `Satellites used ${onlyDownloaded}`,
        hide: true,
        compactModeSize: 2,
      },
    ],
    [
      15,
      {
        ...translated('mortalityStatus', Translator.mortalityStatus),
        ...imported(parsers.mortalityStatus(), 'Mort. Status', parsers.tessaryXMortalityStatus()),
      },
    ],
    [
      16,
      {
        fieldName: 'activity',
        headerHoverText: `Activity [0..126] ${onlyDownloaded}`,
        hide: true,
        compactModeSize: 3,
        ...optional(importedNumber(parsers.optionalInteger, 'Activity')),
      },
    ],
    [
      17,
      {
        fieldName: 'temperature',
        headerName: 'Temp [°C]',
        headerHoverText: 'Temperature [°C]',
        ...aligned(3),
        ...importedNumber(parsers.optionalNumber, 'Temp[°C]', 'Temp [°C]'),
      },
    ],
    [
      18,
      {
        ...translated('mainVoltage', decimals(2)),
        ...importedNumber(parsers.optionalNumber, 'Main[V]', 'Main [V]'),
        ...redWhen(({ mainVoltage }) => mainVoltage != null && mainVoltage < 3),
        headerName: 'Main [V]',
        headerHoverText: 'Main Battery Voltage [V]',
      },
    ],
    [
      19,
      {
        ...translated('backupVoltage', decimals(2)),
        ...importedNumber(parsers.optionalNumber, 'Beacon [V]'),
        headerName: 'Beacon [V]',
        headerHoverText: 'Backup Battery Voltage [V]',
      },
    ],
    [
      20,
      {
        ...translated('lightCondition', Translator.lightCondition),
        headerName: 'Light',
        headerHoverText: 'Light condition dependent on the sun position at the moment the position was acquired',
        hide: true,
      },
    ],
    [21, utm('Easting')],
    [22, utm('Northing')],
    [23, { fieldName: 'utmZone', headerName: 'Zone', headerHoverText: 'UTM zone', hide: true, compactModeSize: 2 }],
    [24, { fieldName: 'utmLetter', headerName: 'Letter', headerHoverText: 'UTM letter', hide: true }],
    ...channelColumns().map(([id, column]) => [id, { ...column, disableSort: isLocal }] as const),
    [52, standard.animal],
    [53, standard.synced],
    [54, standard.collarName],
    [55, standard.downloadTime],
  ]);
}
