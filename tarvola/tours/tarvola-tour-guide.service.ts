/*
 * Connects each page's tour with the engine that runs it, under an id of its own. A launch ends a
 * tour that is still running, since the engine holds one at a time. The flags that callers pass
 * decide which steps a tour has.
 */
import { inject, Injectable } from '@angular/core';
import { TourGuideService } from './guide/tour-guide.service';
import { launchTour } from './guide/tour-steps';
import { animalsTourSteps } from './steps/animals-steps';
import { collarsTourSteps } from './steps/collars-steps';
import { commandsTourSteps } from './steps/commands-steps';
import { dashboardContentTourSteps } from './steps/dashboard-steps';
import { generalWebTourSteps } from './steps/general-steps';
import { mapTourSteps } from './steps/map-steps';
import { positionsTourSteps } from './steps/positions-steps';

/**
 * Used both to look up and to launch the tour, and part of its storage key: a changed id would
 * show the tour again to users who have dismissed it.
 */
const generalTourId = 'general-web-tourguide';

/** Launches the tours of the web pages. Only the general tour minds whether it has been seen. */
@Injectable({ providedIn: 'root' })
export class TarvolaTourGuideService {
  private readonly engine = inject(TourGuideService);

  showGeneralWebTourGuide(force?: boolean): void {
    // Without a value the tour starts only if unseen. True starts it regardless, and false holds
    // it back even if it is unseen.
    if (force ?? !this.engine.isShownById(generalTourId)) launchTour(this.engine, generalTourId, generalWebTourSteps);
  }

  showDashboardTourGuide(): void {
    launchTour(this.engine, 'dashboard-content-tourguide', dashboardContentTourSteps);
  }

  showMapTourGuide(): void {
    launchTour(this.engine, 'map-tourguide', mapTourSteps);
  }

  showPositionsTourGuide(): void {
    launchTour(this.engine, 'positions-tourguide', positionsTourSteps);
  }

  showAnimalsTourGuide(hasData: boolean): void {
    launchTour(this.engine, 'animals-tourguide', animalsTourSteps(hasData));
  }

  /**
   * Telemetry has no effect while there are no rows.
   */
  showCollarsTourGuide(hasData: boolean, hasTelemetry: boolean): void {
    launchTour(this.engine, 'collars-tourguide', collarsTourSteps(hasData, hasTelemetry));
  }

  showCommandsTourGuide(hasCommands: boolean): void {
    launchTour(this.engine, 'commands-tourguide', commandsTourSteps(hasCommands));
  }
}
