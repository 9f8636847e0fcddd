/*
 * Launches the web and desktop tours through their services and checks how many steps they have,
 * when they start and how they act on the page. Progress is read from the popover that driver.js
 * draws. A tour still running at the end of a test is closed, so that it does not reach into the
 * next one.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DesktopTourGuideService } from '#web/local/page/tours/desktop-tour-guide.service';
import { eventually, find, texts } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { TourGuideService } from './guide/tour-guide.service';
import { TarvolaTourGuideService } from './tarvola-tour-guide.service';
import { closeOpenDialog } from './tour-actions';

/**
 * Looked up on each call, because the testing module is reset between tests and a stored service
 * would belong to an old one.
 */
const web = () => TestBed.inject(TarvolaTourGuideService);
const desktop = () => TestBed.inject(DesktopTourGuideService);
const isRunning = () => TestBed.inject(TourGuideService).isActive();
const progress = () => texts('.driver-popover-progress-text').at(-1);

/**
 * Tries until the tour has ended. With none running it passes at once, so it also suits tests that
 * have closed theirs.
 */
async function endTour(): Promise<void> {
  await eventually(() => {
    if (isRunning()) find('.driver-popover-close-btn').click();
    expect(isRunning()).toBe(false);
  });
}

beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});
afterEach(endTour);

// The counts show which lists were joined: collars have 2 steps without rows, even with telemetry,
// and 2 + 5 = 7 with rows alone.
test.each([
  { tour: 'animals without rows', steps: 4, launch: () => web().showAnimalsTourGuide(false) },
  { tour: 'collars without rows', steps: 2, launch: () => web().showCollarsTourGuide(false, true) },
  { tour: 'collars without telemetry', steps: 7, launch: () => web().showCollarsTourGuide(true, false) },
  { tour: 'commands without any', steps: 2, launch: () => web().showCommandsTourGuide(false) },
  { tour: 'the desktop with both sticks', steps: 16, launch: () => desktop().createGeneral(true, true) },
  {
    tour: 'a read-only trap',
    steps: 4,
    launch: () => desktop().createDeviceConnection({ write: false, deviceItem: 'trap' }),
  },
])('the tour of $tour has $steps steps', async ({ steps, launch }) => {
  fakeDesktopBridge({});
  launch();
  await eventually(() => expect(progress()).toBe(`1 of ${steps}`));
});

// Ending the first run marks the tour as seen for the session, which stops the second launch;
// force skips that check in the third.
test.each([
  { tour: 'web', launch: (force?: boolean) => web().showGeneralWebTourGuide(force) },
  { tour: 'desktop', launch: (force?: boolean) => desktop().createGeneral(true, false, force) },
  { tour: 'GPS', launch: (force?: boolean) => desktop().createGpsScheduleTour(force) },
])('the $tour tour starts by itself once, and again when forced', async ({ launch }) => {
  fakeDesktopBridge({});
  launch();
  expect(isRunning()).toBe(true);
  await endTour();
  launch();
  expect(isRunning()).toBe(false);
  launch(true);
  expect(isRunning()).toBe(true);
});

// No desktop bridge is faked here, and so even the forced launch must do nothing.
test('no desktop tour starts in a browser', () => {
  desktop().createGeneral(false, false, true);
  expect(isRunning()).toBe(false);
});

// The page has no #add-animal, so the dialog step is built without a wait. The second check is
// made directly after the click, without retrying, to prove that the tour does not pause.
test('a tour goes on at once past a dialog whose button lies in a closed menu', async () => {
  web().showAnimalsTourGuide(false);
  await eventually(() => expect(progress()).toBe('1 of 4'));
  find('.driver-popover-next-btn').click();
  expect(progress()).toBe('2 of 4');
});

// Both buttons match the class, and the panel's comes first in the page. Clicks bubble up to the
// wrapper, so the recorded targets show that one button was pressed, and which.
test('a tour closes the open dialog, not a panel that comes before it in the page', () => {
  const closeButton = (id: string) => `<button id="${id}" class="btn-close-icon"></button>`;
  const page = document.body.appendChild(document.createElement('div'));
  page.innerHTML = `${closeButton('panel')}<mat-dialog-container>${closeButton('dialog')}</mat-dialog-container>`;
  const onClick = vi.fn<(event: Event) => void>();
  page.addEventListener('click', onClick);
  closeOpenDialog();
  expect(onClick.mock.calls.map(([{ target }]) => target)).toEqual([find('#dialog')]);
  // Takes the extra buttons out again, so that later lookups cannot find them.
  page.remove();
});
