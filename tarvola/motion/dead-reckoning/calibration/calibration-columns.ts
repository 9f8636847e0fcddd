/*
 * Defines the table of a session's calibrations and the rules that grade them. Drift is set
 * against the path travelled to give a percentage, which qualityOf turns into one of four fixed
 * grades for the icons of the drift column. The other cells show progress: each compares its own
 * stage with the one stageOf derives from the current status, and shows a loading state while they
 * match. Callers supply the data as functions, so the cells read the values of the moment they are
 * evaluated.
 */
import type { DrCalibrationDto, OptimizeDto } from '#common/records/motion/calibration';
import type { DrStage, DrStatusDto } from '#common/records/motion/dead-reckoning';
import { Translator } from '#web/shared/format/translator';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import { RefineCostGraphComponent } from './refine-cost-graph.component';

/**
 * On a shorter path the percentage is not graded at all.
 */
const shortestPathMetres = 40;

/**
 * The drift column compares these objects by identity, so qualityOf must return them and never
 * copies.
 */
const qualities = {
  short: { matIcon: 'help_outline', color: 'var(--color-neutral)', text: 'Path distance is too short' },
  good: { matIcon: 'sentiment_very_satisfied', color: 'var(--color-success)', text: 'Good calibration' },
  fair: { matIcon: 'sentiment_neutral', color: 'var(--color-warning)', text: 'OK calibration' },
  poor: { matIcon: 'sentiment_very_dissatisfied', color: 'var(--color-danger)', text: 'Poor calibration' },
};

/** The drift as a share of the way travelled. */
export function calculateCostPercentage(optimize: OptimizeDto | undefined): number {
  if (!optimize) return 0;
  // The totals are preferred when both are present and not zero: a cost of 12 over a path of 80
  // gives 15. Otherwise the lists of single costs and distances are summed.
  if (optimize.pathDistance && optimize.cost) return Math.round((optimize.cost / optimize.pathDistance) * 100);
  const sum = (values: Iterable<number> = []) => [...values].reduce((total, value) => total + value, 0);
  const distance = sum(optimize.pathDistances);
  // A distance of zero gives 0 here instead of a division by zero.
  return distance > 0 ? Math.round((sum(optimize.costs) / distance) * 100) : 0;
}

/**
 * Gives undefined until there is a cost. The percentage is already rounded when it is graded: 29.6
 * becomes 30 and is fair, 39.4 becomes 39 and is still fair, 39.5 becomes 40 and is poor.
 */
export function qualityOf({ cost, optimize }: Pick<DrCalibrationDto, 'cost' | 'optimize'>) {
  if (!cost || !optimize) return undefined;
  if (optimize.pathDistance < shortestPathMetres) return qualities.short;
  const percentage = calculateCostPercentage(optimize);
  if (percentage < 30) return qualities.good;
  return percentage < 40 ? qualities.fair : qualities.poor;
}

/**
 * Counts one result for each step between neighbouring positions, so 5 positions need 4. The test
 * for more than zero matters with a single position, where 0 results would otherwise count as
 * complete.
 */
export function hasAllResults({ dataCount, numberOfPositions }: DrCalibrationDto): boolean {
  return dataCount > 0 && dataCount >= numberOfPositions - 1;
}

type Action = (row: DrCalibrationDto) => void;

export interface CalibrationColumnSources {
  calibrations: () => readonly DrCalibrationDto[];
  status: () => DrStatusDto;
  viewResults: Action;
  /** Only a development build has these. */
  openJson?: Action;
  openHistory?: Action;
}

export function calibrationColumns(sources: CalibrationColumnSources): DatatableColumn<DrCalibrationDto>[] {
  // Looks the row up by id in the current list, so it also works when the row is another object
  // with the same id.
  const placeOf = (row: DrCalibrationDto) => sources.calibrations().findIndex(({ id }) => id === row.id);
  // The status names one calibration at a time; rows other than that one count as ready.
  const stageOf = (row: DrCalibrationDto): DrStage => {
    const { stage, calibrationId } = sources.status();
    if (calibrationId !== row.id) return 'ready';
    // To the user, the first part's calibration lasts until its first trial is stored.
    return stage === 'refining' && placeOf(row) === 0 && row.refineSteps.length === 0 ? 'calibrating' : stage;
  };

  return [
    { columnId: 1, fieldName: 'id', headerName: 'Part', translator: (row) => placeOf(row) + 1 },
    {
      columnId: 2,
      fieldName: 'id,collarId',
      headerName: 'Calibration',
      // The text stays empty when the check icon or the loading state fills the cell.
      translator: (row) => (row.optimize || stageOf(row) === 'calibrating' ? '' : '-'),
      isLoading: (row) => stageOf(row) === 'calibrating',
      icons: [
        {
          matIcon: 'check',
          color: 'accent',
          doHide: ({ optimize }) => !optimize,
          // The presence of openJson decides both the hover text and whether a click does
          // anything.
          hoverText: () => (sources.openJson ? 'View Calibration JSON' : 'Calibrated'),
          onClick: sources.openJson,
        },
      ],
    },
    {
      columnId: 9,
      fieldName: 'dataCount',
      headerName: 'Results/Positions',
      // With 5 positions and 3 results the cell reads 3/4; a missing count reads as 0.
      translator: ({ dataCount = 0, numberOfPositions }) => `${dataCount}/${numberOfPositions - 1}`,
      compactModeSize: 7,
      isLoading: (row) => stageOf(row) === 'deadReckoning',
      icons: [
        {
          matIcon: 'visibility',
          hoverText: () => 'View results on map',
          doHide: (row) => !hasAllResults(row),
          onClick: sources.viewResults,
        },
      ],
    },
    {
      columnId: 6,
      fieldName: 'refineSteps',
      headerName: 'Improvements/Trials',
      headerHoverText: 'Trial and error to reduce drift',
      // Two improvements in seven trials read 2/7.
      translator: ({ refineSteps }) =>
        `${refineSteps.filter(({ didImprove }) => didImprove).length}/${refineSteps.length}`,
      isLoading: (row) => stageOf(row) === 'refining',
      cellHoverComponent: ({ refineSteps }) => (refineSteps.length > 0 ? RefineCostGraphComponent : undefined),
      onClick: sources.openHistory,
    },
    {
      columnId: 3,
      fieldName: 'startDate',
      headerName: 'Date',
      translator: ({ startDate }) => Translator.utcDateWithoutTime(startDate),
      cellHoverText: ({ startDate, endDate }) => `${Translator.utcDate(startDate)} - ${Translator.utcDate(endDate)}`,
    },
    {
      columnId: 5,
      fieldName: 'cost',
      headerName: 'Drift [m]',
      headerHoverText: 'Average distance to next GPS Position before correction',
      // A cost of 12 on a path of 80 reads 12.00 (15%).
      translator: ({ cost, optimize }) => (cost ? `${cost.toFixed(2)} (${calculateCostPercentage(optimize)}%)` : '-'),
      compactModeSize: 3,
      compactModeFloatNumber: true,
      icons: Object.values(qualities).map((quality) => ({
        matIcon: quality.matIcon,
        color: quality.color,
        hoverText: () => quality.text,
        // Each grade has its own icon and all but the matching one are hidden; without a grade
        // none is shown.
        doHide: (row) => qualityOf(row) !== quality,
      })),
    },
  ];
}
