/*
 * Describes the table of motion samples: a time column followed by one column for each axis
 * letter. What a cell shows is formatted text, while sorting works on the raw number behind it.
 */
import type { LiveMotionSample } from '#common/records/devices/device-data';
import { axisLetters } from '#web/motion/charts/motion-graph.service';
import { Translator } from '#web/shared/format/translator';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import type { DatatableConfig } from '#web/table/config/datatable-config';

export const liveMotionTable: DatatableConfig<LiveMotionSample> = {
  uniqueId: 'live_motion_table',
  compact: true,
  csvExport: true,
  pagination: { internal: true, defaultSize: 100 },
  sort: { internal: true, initial: { column: 'time', direction: 'asc' } },
  columns: [
    {
      fieldName: 'time',
      headerName: 'Time',
      translator: ({ time }) => Translator.utcDateWithMillies(new Date(time).toISOString()),
      sortValue: ({ time }) => time,
    },
    ...axisLetters.map((axis, index): DatatableColumn<LiveMotionSample> => ({
      fieldName: axis,
      headerName: axis.toUpperCase(),
      // The letter's position picks the component of xyz, so axisLetters has to keep the order of
      // that array. A component of 0.12345 reads 0.123 here.
      translator: ({ xyz }) => xyz[index].toFixed(3),
      sortValue: ({ xyz }) => xyz[index],
      compactModeSize: 6,
    })),
  ],
};
