import type { Alignment, Config, DriveStep, Side } from 'driver.js';
import type { TourGuideService } from './tour-guide.service';

export const TOUR_GUIDE_OPTIONS: Config = {
  showProgress: true,
  progressText: '{{current}} of {{total}}',
  popoverClass: 'tour-guide-theme',
  nextBtnText: 'Next',
  prevBtnText: 'Previous',
  doneBtnText: 'Done',
  showButtons: ['next', 'close'],
  overlayColor: 'rgba(0, 0, 0, 0.6)',
};

export interface TourStep {
  /** A selector. Without one, or while nothing matches, the step stands in the middle of the window. */
  target?: string;
  /**
   * Selects what an earlier step presses to open the target, which is then given a moment to appear. In a narrow window
   * the opener may lie in a closed menu: nothing is pressed then, and nothing is waited for.
   */
  openedBy?: string;
  title: string;
  /** Markup, like the points that are listed below it. */
  text: string;
  points?: readonly string[];
  side: Side;
  /** Default: "start". */
  align?: Alignment;
  /** Prepares the page for this step or the next. */
  onArrival?: () => void;
}

export function toDriveStep({
  target,
  openedBy,
  title,
  text,
  points,
  side,
  align = 'start',
  onArrival,
}: TourStep): DriveStep {
  const list = points ? `<ul>${points.map((point) => `<li>${point}</li>`).join('')}</ul>` : '';
  return {
    element: target,
    waitForElement: openedBy && document.querySelector(openedBy) ? 3000 : undefined,
    popover: { title, description: `<p>${text}</p>${list}`, side, align },
    data: { onArrival },
  };
}

/** Ends the running tour, and starts this one. */
export function launchTour(engine: TourGuideService, id: string, steps: readonly TourStep[]): void {
  engine.createTour({ ...TOUR_GUIDE_OPTIONS, steps: steps.map(toDriveStep) }, id, ({ data }) =>
    data?.['onArrival']?.(),
  );
  engine.startTour();
}

/** An element that is not there is passed over. */
export function clickElement(selector: string): void {
  document.querySelector<HTMLElement>(selector)?.click();
}

export const firstTableCell = '[app-tour-guide="table-cell"]';

/** Clicks a table's row a moment later, unless its details are open by then: a second click would close them. */
export function openDetailsSoon(details: string, opener: string): void {
  setTimeout(() => document.querySelector(details) ?? clickElement(opener), 200);
}

/** The part of a step that points at an element and presses it on arrival. */
export function pressing(target: string): Pick<TourStep, 'target' | 'onArrival'> {
  return { target, onArrival: () => clickElement(target) };
}
