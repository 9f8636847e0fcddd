/*
 * Provides the steps of the tour through a connected device and those of the GPS schedule tour.
 * The device tour needs an open sidebar, so its first step carries a callback that opens the first
 * row, and later steps point at the tabs inside it.
 */
import { clickElement, firstTableCell, openDetailsSoon, pressing, type TourStep } from '#web/tours/guide/tour-steps';
import { localDevicesStep } from './desktop-tour-steps';

/**
 * Used both as a step's target and for scrolling, so that the column brought into view is the one
 * being explained.
 */
const accessHeader = '#table-header-readwrite';

/**
 * The local devices view has to be opened first, since the table cell that opens the sidebar lies
 * within it.
 */
function showFirstDevice(): void {
  clickElement(localDevicesStep.target);
  openDetailsSoon('desktop-local-sidebar-layout', firstTableCell);
  // By then the sidebar has taken its share of the table's width.
  setTimeout(() => {
    // If the header is not in the page when the timer fires, nothing scrolls and no error is
    // raised.
    document.querySelector(accessHeader)?.scrollIntoView({ behavior: 'smooth', inline: 'center', block: 'nearest' });
  }, 500);
}

/**
 * The spread comes first, so the fields written out below win over any of the same name.
 */
const configurationStep: TourStep = {
  ...pressing('#configuration-tab'),
  title: 'Configuration',
  text: 'Modify device parameters, schedules, and fences',
  side: 'bottom',
};

const dataStep: TourStep = {
  ...pressing('#data-tab'),
  title: 'Data',
  text: 'Download and manage data from the device',
  side: 'bottom',
};

/**
 * Four steps are fixed and up to two are added at the end: (true, false) gives five, closing with
 * the configuration step. A tab that the device does not offer thus gets no step.
 */
export const localPageTourSteps = (hasConfiguration: boolean, hasData: boolean): TourStep[] => [
  { ...localDevicesStep, onArrival: showFirstDevice },
  { target: accessHeader, title: 'Access', text: 'Access to the device requires permission', side: 'bottom' },
  {
    target: '#table-header-devicedisableSync',
    title: 'Synchronization',
    text: 'Choose whether to upload data to Tarvola Web',
    side: 'bottom',
  },
  {
    target: '#telemetry-tab',
    openedBy: `${localDevicesStep.target}, ${firstTableCell}`,
    title: 'Telemetry',
    text: 'View detailed device information',
    side: 'bottom',
  },
  ...(hasConfiguration ? [configurationStep] : []),
  ...(hasData ? [dataStep] : []),
];

export const gpsScheduleTourSteps: readonly TourStep[] = [
  {
    target: '.generic-schedule__left-side',
    title: 'GPS Schedule',
    text: 'Define when the collar takes its positions.',
    points: [
      'A schedule needs at least one rule that holds one sequence.',
      'Hover over a field for help, or find the manuals behind the "?" icon.',
    ],
    side: 'top',
  },
  {
    target: 'rc-calendar',
    title: 'Schedule Preview',
    text: 'Shows the schedule that you have defined, by date and time. Click a month to see it in detail.',
    side: 'left',
  },
];
