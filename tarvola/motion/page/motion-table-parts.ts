/*
 * Defines the columns and filters of the motion table. Translators make the shown text, while
 * dates, duration and size have a separate sort value, so their order does not depend on how they
 * are written. The page passes in what changes: the handler for a picked colour and the time
 * window of the loaded recordings.
 */
import { MotionDataType } from '#common/records/enumerations/motion';
import { Translator } from '#web/shared/format/translator';
import { checkboxColumnKey, type DatatableColumn } from '#web/table/config/datatable-column';
import type { DatatableFilter } from '#web/table/filters/datatable-filter';
import { MotionFileService } from '../files/motion-file.service';
import type { MotionSessionGroup } from '../sessions/motion-session-group';
import { collarIdFilter, minDurationFilter } from '../sessions/session-filters';
import { formatDuration, hour, type TimeWindow, utcDay } from '../time/time-span';
import { deviceFilterTitle } from './motion-page-preset';

type Column = DatatableColumn<MotionSessionGroup>;

const dateColumn = (columnId: number, fieldName: 'startDate' | 'endDate', headerName: string): Column => ({
  columnId,
  fieldName,
  headerName,
  translator: (group) => Translator.utcDate(group[fieldName]),
  sortValue: (group) => Translator.dateSortValue(group[fieldName]),
});

/**
 * Column ids are unique but do not follow the array order: 11 stands between 8 and 9, and 10
 * belongs to sessionCountColumn. A new column needs a number that none of these uses.
 */
export function motionColumns(onColorPicked: (id: string, color: string) => void): Column[] {
  return [
    {
      columnId: 0,
      fieldName: checkboxColumnKey,
      component: { name: 'DatatableCheckboxComponent' },
      sticky: 'start',
      disableSort: true,
      disableCsvExport: true,
    },
    { columnId: 1, fieldName: 'collarId', headerName: 'Collar ID', compactModeSize: 7 },
    { columnId: 2, fieldName: 'dataType', headerName: 'Type' },
    dateColumn(3, 'startDate', 'Start Date [UTC]'),
    dateColumn(4, 'endDate', 'End Date [UTC]'),
    {
      columnId: 5,
      fieldName: 'duration',
      translator: ({ duration }) => formatDuration(duration),
      sortValue: ({ duration }) => duration,
      compactModeSize: 8,
    },
    {
      columnId: 6,
      fieldName: 'size',
      translator: ({ size }) => MotionFileService.formatSize(size),
      sortValue: ({ size }) => size,
      compactModeSize: 6,
    },
    { columnId: 7, fieldName: 'sampleRate', translator: ({ sampleRate }) => `${sampleRate} Hz`, compactModeSize: 6 },
    {
      columnId: 8,
      fieldName: 'sensorRange',
      headerName: 'Range',
      // Blank for magnetometer rows, and for ACC rows whose range is missing or zero.
      translator: ({ dataType, sensorRange }) => (dataType === 'ACC' && sensorRange ? `${sensorRange} G` : ''),
      compactModeSize: 6,
    },
    {
      columnId: 11,
      fieldName: 'resolution',
      headerName: 'Resolution',
      // Number() drops the trailing zeros that toFixed leaves. A resolution of 24 / 128 is shown
      // as 0.1875 G, and 2 / 128 = 0.015625 is rounded to 0.01563 G.
      translator: ({ dataType, resolution }) =>
        `${Number(resolution.toFixed(5))} ${dataType === 'ACC' ? 'G' : 'Gauss'}`,
      compactModeSize: 8,
    },
    { columnId: 9, fieldName: 'binFormat', headerName: 'Format' },
    {
      columnId: 12,
      fieldName: 'color',
      headerName: 'Scatter Color',
      disableSort: true,
      disableStandardSearch: true,
      component: {
        name: 'ColorPickerComponent',
        input: { initialColor: ({ color }) => color },
        output: { colorChanged: (color, { id }) => onColorPicked(id, color) },
      },
    },
  ];
}

export const sessionCountColumn: Column = {
  columnId: 10,
  fieldName: 'sessions',
  translator: ({ sessions }) => sessions.length,
  compactModeSize: 4,
};

/**
 * MotionPagePreset stores its collar under deviceFilterTitle, so the collar filter must keep using
 * that same constant. With no recordings the window is undefined and the date filter gets no
 * limits.
 */
export function motionFilters(recorded: TimeWindow | undefined): DatatableFilter<MotionSessionGroup>[] {
  return [
    collarIdFilter(deviceFilterTitle),
    {
      type: 'multi-select',
      title: 'Type',
      options: Object.values(MotionDataType).map((item) => ({ label: item, item })),
      filter: ({ dataType }, types) => types.includes(dataType),
    },
    minDurationFilter(hour),
    {
      type: 'single-date',
      title: 'Date',
      options: { min: recorded?.start, max: recorded?.end },
      // Compares whole UTC days with both ends included, so a recording from 23:00 to 01:00 is
      // found under both dates.
      filter: ({ startDate, endDate }, date) => utcDay(startDate) <= utcDay(date) && utcDay(date) <= utcDay(endDate),
    },
  ];
}
