/*
 * Runs the tour service against real driver.js popovers, with a stubbed user name. Before each
 * test the page gets three paragraphs to point at and the service is injected anew. The tests
 * start a two-step tour under the id "map", act on it by click and Escape, and then read the
 * service, the page and the emitted ids.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import { AuthService } from '#web/core/auth/auth.service';
import { click, emitted, eventually, find, press, texts } from '#web/shared/testing/screen';
import { TourGuideService } from './tour-guide.service';

const step = (element: string, title: string) => ({ element, popover: { title, description: title } });

let tours: TourGuideService;

async function start(): Promise<void> {
  const steps = [step('#first', 'First'), step('#second', 'Second')];
  tours.createTour({ steps, animate: false, showProgress: true }, 'map');
  tours.startTour();
  await eventually(() => find('#tour-guide-never-checkbox'));
}

beforeEach(() => {
  document.body.innerHTML = '<p id="first"></p><p id="second"></p><p id="third"></p>';
  Element.prototype.scrollIntoView = () => {};
  const providers = [{ provide: AuthService, useValue: { getUsername: () => 'demo' } }];
  tours = TestBed.configureTestingModule({ providers }).inject(TourGuideService);
});

// Two clicks tick and untick: the box then writes false to both stores, and the end of the tour
// removes the session entry instead of setting it, so the tour counts as unseen.
test.each([
  { ticks: 0, inSession: true, afterRestart: false },
  { ticks: 1, inSession: true, afterRestart: true },
  { ticks: 2, inSession: false, afterRestart: false },
])(
  'after $ticks click(s) on "Don\'t show again" an ended tour counts as shown: $inSession, then $afterRestart',
  async ({ ticks, inSession, afterRestart }) => {
    await start();
    for (let tick = 0; tick < ticks; tick++) {
      await click(find('#tour-guide-never-checkbox'));
    }
    await press('Escape');
    expect([tours.previouslyShownIds, tours.isShown()]).toEqual([['map'], inSession]);
    // What is left after this is the local store, which holds true only in the one-click case.
    sessionStorage.clear();
    expect(tours.isShownById('map')).toBe(afterRestart);
  },
);

test('added steps replace those for the same element without ending the tour', async () => {
  const ended = emitted(tours.destroyedId$);
  await start();
  // Of the two old steps, #first is kept and #second gives way, so 1 + 2 makes 3.
  tours.addStepsToEnd([step('#second', 'Second again'), step('#third', 'Third')]);
  await eventually(() => expect(texts('.driver-popover-progress-text')).toEqual(['1 of 3']));
  expect(ended).toEqual([]);
  await press('Escape');
  expect(ended).toEqual(['map']);
});
