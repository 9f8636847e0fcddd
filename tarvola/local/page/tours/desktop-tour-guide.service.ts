/*
 * Chooses which tour to start and with which steps, and hands both to the shared tour engine. The
 * public create methods pass through one gate that checks where the program runs and whether the
 * tour has been seen; extending a general tour that is already running goes to the engine
 * directly. The reset methods make a tour count as unseen, so that it can be offered again.
 */
import { inject, Injectable } from '@angular/core';
import type { DeviceConnection } from '#common/records/devices/connection';
import { RoadService } from '#web/core/bridge/road.service';
import { TourGuideService } from '#web/tours/guide/tour-guide.service';
import { launchTour, toDriveStep, type TourStep } from '#web/tours/guide/tour-steps';
import { bluetoothStickAdditions, desktopTourSteps, remoteStickAdditions } from './desktop-tour-steps';
import { gpsScheduleTourSteps, localPageTourSteps } from './device-tour-steps';

/**
 * The engine keeps track of seen tours under these ids, so changing one makes its tour count as
 * new.
 */
const tourIds = { general: 'desktop', connectedDevice: 'local-page', gpsSchedule: 'gps-schedule' };

/** The tours of the desktop. A forced tour starts even when it has been seen; in a browser none starts. */
@Injectable({ providedIn: 'root' })
export class DesktopTourGuideService {
  private readonly engine = inject(TourGuideService);
  private readonly road = inject(RoadService);

  /** While the general tour is running, the steps of the present sticks join its end. */
  createGeneral(hasBluetoothStick: boolean, hasRemoteStick: boolean, isForced = false): void {
    // A running general tour is extended even when the call is forced; it is not restarted.
    if (this.engine.isActive() && this.engine.id === tourIds.general) {
      if (hasBluetoothStick) this.engine.addStepsToEnd(bluetoothStickAdditions.map(toDriveStep));
      if (hasRemoteStick) this.engine.addStepsToEnd(remoteStickAdditions.map(toDriveStep));
    } else if (isForced || !this.engine.previouslyShownIds.includes(tourIds.general)) {
      this.offer(tourIds.general, desktopTourSteps(hasBluetoothStick, hasRemoteStick), isForced);
    }
  }

  /**
   * Write access adds the configuration step, and only a collar gets the data step.
   */
  createDeviceConnection(
    { write, deviceItem }: Pick<DeviceConnection, 'write' | 'deviceItem'>,
    isForced = false,
  ): void {
    this.offer(tourIds.connectedDevice, localPageTourSteps(Boolean(write), deviceItem === 'collar'), isForced);
  }

  createGpsScheduleTour(isForced = false): void {
    this.offer(tourIds.gpsSchedule, gpsScheduleTourSteps, isForced);
  }

  setGeneralUnshown(): void {
    this.setUnshown(tourIds.general);
  }

  setConnectedDeviceUnshown(): void {
    this.setUnshown(tourIds.connectedDevice);
  }

  private offer(id: string, steps: readonly TourStep[], isForced: boolean): void {
    // Forcing overrides the seen check but not the isLocal check.
    if (this.road.isLocal && (isForced || !this.engine.isShownById(id))) launchTour(this.engine, id, steps);
  }

  private setUnshown(id: string): void {
    if (!this.road.isLocal) return;
    this.engine.setUnshownById(id);
    // Both records have to be cleared: createGeneral consults this list, while offer asks the
    // engine by id. Without this line a reset general tour would still be held back.
    this.engine.previouslyShownIds = this.engine.previouslyShownIds.filter((shown) => shown !== id);
  }
}
