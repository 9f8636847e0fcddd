/*
 * Builds the tour of the animals page from two fixed lists: steps that need no rows, and steps on
 * the columns and details of a row. Steps depend on their neighbours, because one presses a button
 * on arrival and the next points at what that opens. Reordering them would leave a step without
 * its target or a dialog open over the page.
 */
import { pressing, type TourStep } from '../guide/tour-steps';
import { closeOpenDialog, openDialog } from '../tour-actions';
import { dragColumnsStep, editColumnsStep, itemDetailsOpener, manageGroupsStep, searchStep } from './table-steps';

const details = 'quillmark-animal-details-layout';

/**
 * The first step opens the dialog, the second describes it, and the third closes it on arrival,
 * before the search field is shown.
 */
const firstSteps: readonly TourStep[] = [
  {
    ...pressing('#add-animal'),
    title: 'Add Animal',
    text: 'Opens the dialog for a new animal, followed by its deployment.',
    side: 'left',
  },
  {
    target: openDialog,
    openedBy: '#add-animal',
    title: 'Add Animal and Deployment',
    text: 'Describe the animal, and the time in which it wears a collar.',
    points: [
      '<b>Animal:</b> species and name are required, sex and colour optional. The name is filled in from species and collar.',
      '<b>Deployment:</b> the collar and a start date; location, person and comment are optional.',
      '<b>Closing it:</b> end date, end type, location and person.',
      '<b>Checks:</b> deployments may not overlap; coordinates and weight must be valid.',
      "<b>Permissions:</b> the collar's can be copied to the animal.",
    ],
    side: 'left',
  },
  { ...manageGroupsStep('#manage-groups', 'animals'), onArrival: closeOpenDialog },
  searchStep,
];

/**
 * Dragging columns also opens the first row's details, which the last step then points at.
 */
const dataSteps: readonly TourStep[] = [
  editColumnsStep,
  dragColumnsStep(details),
  {
    target: details,
    openedBy: itemDetailsOpener,
    title: 'Animal Details',
    text: 'The selected animal at a glance.',
    points: [
      '<b>Details</b> of the animal',
      '<b>Recent collar</b>, with a link to it',
      '<b>Recent deployment</b>, which you can edit',
      '<b>Events status</b>',
      '<b>Users</b> and sharing; you can also remove your own access',
      '<b>Timeline</b> of all deployments: click a bar to edit one, or assign a collar to an animal that has none',
    ],
    side: 'left',
    onArrival: closeOpenDialog,
  },
];

/**
 * Gives 4 steps without rows and 4 + 3 = 7 with them.
 */
export const animalsTourSteps = (hasData: boolean): TourStep[] => [...firstSteps, ...(hasData ? dataSteps : [])];
