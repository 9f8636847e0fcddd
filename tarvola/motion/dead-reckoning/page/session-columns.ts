/*
 * Defines the columns of the session table and works out the progress shown there. The page passes
 * its actions in as callbacks, which end up behind the icons in the cells. Columns whose text
 * would sort badly hand the table a separate value to sort by.
 */
import type { DrCalibrationDto } from '#common/records/motion/calibration';
import type { DrSessionDto } from '#common/records/motion/dead-reckoning';
import { Translator } from '#web/shared/format/translator';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import { durationOf, formatDuration } from '../../time/time-span';

export interface SessionRow extends DrSessionDto {
  key: string;
}

/**
 * Two field names in one string. The Duration column and the page's initial sort both refer to it,
 * so they have to share this constant.
 */
export const durationField = 'startDate,endDate';

/** Calibration weighs 10 %, refinement 80 % and the results 10 %. */
function calibrationProgress({ cost, refineProgress = 0, dataCount = 0, numberOfPositions = 1 }: DrCalibrationDto) {
  // With a cost, a refinement at 50 and 2 results for 5 positions this gives 10 + 40 + 10 × 2/4 =
  // 55. The divisor is one less than the positions and at least 1, which avoids a division by zero
  // for a single position. The cap keeps surplus results from exceeding their share.
  return (cost ? 10 : 0) + refineProgress * 0.8 + 10 * Math.min(1, dataCount / Math.max(1, numberOfPositions - 1));
}

/**
 * The mean over the calibrations, so a finished one beside an untouched one gives 50. Undefined
 * tells a session without calibrations from one at 0 %.
 */
export function sessionProgress({ calibrations }: DrSessionDto): number | undefined {
  if (calibrations.length === 0) return undefined;
  return Math.round(calibrations.reduce((sum, part) => sum + calibrationProgress(part), 0) / calibrations.length);
}

const dateColumn = (columnId: number, fieldName: 'startDate' | 'endDate'): DatatableColumn<SessionRow> => ({
  columnId,
  fieldName,
  translator: (row) => Translator.utcDateWithoutTime(row[fieldName]),
  // Cuts 11 characters, the length of a date such as '2024-05-03' and the space after it, so that
  // the time of day is left.
  cellHoverText: (row) => Translator.utcDate(row[fieldName]).slice(11),
  sortValue: (row) => Translator.dateSortValue(row[fieldName]),
});

type Action = (row: SessionRow) => void;

export function sessionColumns(
  actions: Record<'showOnMap' | 'viewMotionData' | 'assignAnimal', Action>,
): DatatableColumn<SessionRow>[] {
  return [
    { columnId: 1, fieldName: 'collarId', headerName: 'Collar ID' },
    {
      columnId: 2,
      fieldName: 'numberOfPositions',
      headerName: 'Positions',
      // Zero positions leave the cell blank but still sort as 0.
      translator: ({ numberOfPositions }) => numberOfPositions || '',
      sortValue: ({ numberOfPositions }) => numberOfPositions,
      compactModeSize: 4,
      icons: [{ matIcon: 'visibility', hoverText: () => 'Show on map', onClick: actions.showOnMap }],
    },
    dateColumn(3, 'startDate'),
    dateColumn(4, 'endDate'),
    {
      columnId: 5,
      fieldName: durationField,
      headerName: 'Duration',
      translator: (row) => formatDuration(durationOf(row)),
      sortValue: durationOf,
      compactModeSize: 8,
    },
    {
      columnId: 8,
      fieldName: 'calibrations',
      headerName: 'Progress',
      translator: (row) => (row.calibrations.length > 0 ? `${sessionProgress(row)}%` : '-'),
      // The -1 sorts sessions without calibrations below those at 0 %.
      sortValue: (row) => sessionProgress(row) ?? -1,
      compactModeSize: 4,
    },
    {
      columnId: 7,
      fieldName: 'accSession,magSession',
      headerName: 'Motion Data',
      disableSort: true,
      icons: [{ matIcon: 'visibility', hoverText: () => 'View motion data', onClick: actions.viewMotionData }],
    },
    {
      columnId: 6,
      fieldName: 'deployment',
      headerName: 'Animal',
      translator: ({ deployment }) => deployment?.animalName ?? '',
      icons: [
        {
          matIcon: 'add',
          hoverText: () => 'Assign animal',
          doHide: ({ deployment }) => Boolean(deployment),
          onClick: actions.assignAnimal,
        },
      ],
    },
  ];
}
