import { inject, Injectable } from '@angular/core';
import { type Config, type Driver, driver, type DriveStep, type PopoverDOM } from 'driver.js';
import { ReplaySubject } from 'rxjs';
import { LocalStorageService } from '#web/core/storage/local-storage.service';
import { SessionStorageService } from '#web/core/storage/session-storage.service';
import { appendNeverAgainBox } from './never-again-box';

export type HighlightAction = (step: DriveStep) => void;

const storageKey = (id: string) => `tour-guide-${id}`;

/**
 * Runs one guided tour at a time and remembers which have been seen: for the session once a tour has ended, for good
 * once the user has ticked "Don't show again". Callers decide when a tour starts.
 */
@Injectable({ providedIn: 'root' })
export class TourGuideService {
  /** The id of the tour that was created last. */
  id?: string;
  /** The tours that have ended since the page was loaded. Callers may take ids out. */
  previouslyShownIds: string[] = [];
  readonly destroyedId$ = new ReplaySubject<string>(1);

  private readonly localStorage = inject(LocalStorageService);
  private readonly sessionStorage = inject(SessionStorageService);
  private tour?: Driver;

  createTour(config: Config, id: string, onHighlight?: HighlightAction): void {
    if (this.isActive()) {
      this.tour?.destroy();
    }
    this.id = id;
    this.tour = driver({
      ...config,
      steps: config.steps?.map((step) => prepareStep(step, onHighlight)),
      onPopoverRender: (popover) => {
        // A dialog that the tour opens hides the rest of the page from screen readers, but for its live regions.
        popover.wrapper.setAttribute('aria-live', 'polite');
        this.offerNeverAgain(popover, id);
      },
      onDestroyed: () => this.recordEnd(id),
    });
  }

  startTour(): void {
    if (!this.isActive()) {
      this.tour?.drive();
    }
  }

  isActive(): boolean {
    return this.tour?.isActive() ?? false;
  }

  isShown(): boolean {
    return this.id !== undefined && this.isShownById(this.id);
  }

  isShownById(id: string): boolean {
    return this.isNeverAgain(id) || this.sessionStorage.get(storageKey(id)) !== null;
  }

  setUnshown(): void {
    if (this.id !== undefined) {
      this.setUnshownById(this.id);
    }
  }

  setUnshownById(id: string): void {
    this.localStorage.set(storageKey(id), false);
  }

  /** Extends the running tour. A new step replaces an old one that points at the same element. */
  addStepsToEnd(steps: DriveStep[], onHighlight?: HighlightAction): void {
    const tour = this.tour;
    if (!tour?.isActive()) {
      return;
    }
    const index = tour.getActiveIndex();
    const config = tour.getConfig();
    const kept = config.steps?.filter((old) => !old.element || steps.every((step) => step.element !== old.element));
    // This restart is not the end of the tour.
    tour.setConfig({ ...config, onDestroyed: undefined });
    tour.destroy();
    tour.setConfig({ ...config, steps: [...(kept ?? []), ...steps.map((step) => prepareStep(step, onHighlight))] });
    tour.drive(index);
  }

  private isNeverAgain(id: string): boolean {
    return this.localStorage.get(storageKey(id)) === 'true';
  }

  private offerNeverAgain(popover: PopoverDOM, id: string): void {
    appendNeverAgainBox(popover.description, this.isNeverAgain(id), (checked) => {
      this.localStorage.set(storageKey(id), checked);
      if (!checked) {
        this.sessionStorage.set(storageKey(id), false);
      }
    });
  }

  private recordEnd(id: string): void {
    this.previouslyShownIds.push(id);
    this.destroyedId$.next(id);
    if (this.sessionStorage.get(storageKey(id)) === 'false') {
      this.sessionStorage.remove(storageKey(id));
    } else {
      this.sessionStorage.set(storageKey(id), true);
    }
  }
}

function prepareStep(step: DriveStep, onHighlight?: HighlightAction): DriveStep {
  const prepared = { ...step };
  if (onHighlight) {
    prepared.onHighlightStarted = () => onHighlight(step);
  }
  const onNextClick = step.popover?.onNextClick;
  if (onNextClick) {
    prepared.popover = {
      ...step.popover,
      onNextClick: (element, current, options) => {
        onNextClick(element, current, options);
        // A turn later, so that what the handler opened is there to be pointed at.
        setTimeout(() => options.driver.isActive() && options.driver.moveNext());
      },
    };
  }
  return prepared;
}
