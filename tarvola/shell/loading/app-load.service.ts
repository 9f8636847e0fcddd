/*
 * Coordinates the requests that fill the application, at the start through init and on a desktop
 * or phone again through reload. Both run loadData, which requests the dashboard and raises a
 * flag. An effect waits until the flag is up and the dashboard has stopped loading, then lowers
 * the flag and requests everything else once. On a local host, init also connects notices and
 * shell events before the first data request.
 */
import { effect, inject, Injectable, Injector, signal, untracked } from '@angular/core';
import { Title } from '@angular/platform-browser';
import { Router } from '@angular/router';
import { desktopInterceptor } from '#web/core/bridge/desktop-interceptor';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopService } from '#web/core/desktop/desktop.service';
import { environment } from '#web/core/environment/environment';
import { runNow } from '#web/core/requests/run-now';
import { DataChangesService, loadOrder } from '#web/items/cache/data-changes.service';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { AnimalSpeciesService } from '#web/items/item/animal-species.service';
import { ItemService } from '#web/items/item/item.service';
import { MovebankService } from '#web/items/movebank/movebank.service';
import { DashboardService } from '#web/items/user/dashboard.service';
import { UserService } from '#web/items/user/user.service';
import { DeviceConnectionService } from '#web/local/page/device-connection.service';
import { EsriAuthService } from '#web/map/esri/auth/esri-auth.service';
import { EsriService } from '#web/map/esri/esri.service';
import { DeadReckoningControlService } from '#web/motion/dead-reckoning/dead-reckoning-control.service';
import { DeadReckoningSessionService } from '#web/motion/dead-reckoning/dead-reckoning-session.service';
import { MotionFileService } from '#web/motion/files/motion-file.service';
import { MotionSessionService } from '#web/motion/sessions/motion-session.service';
import { ScheduleTemplatesProviderService } from '#web/remote-commands/command/schedule-templates-provider';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { SharedMotionNotificationService } from '../notifications/shared-motion-notification.service';
import { MapScriptService } from './map-script.service';

/** Loads the application's data: first what the dashboard shows, then the rest. No load waits for another. */
@Injectable({ providedIn: 'root' })
export class AppLoadService {
  private readonly road = inject(RoadService);
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly title = inject(Title);
  private readonly snackbar = inject(SnackbarService);
  private readonly mapScript = inject(MapScriptService);
  private readonly collections = inject(ItemEntityServices);
  private readonly changes = inject(DataChangesService);
  private readonly itemService = inject(ItemService);
  private readonly dashboardService = inject(DashboardService);
  private readonly userService = inject(UserService);
  private readonly deviceDataService = inject(DeviceDataService);
  private readonly speciesService = inject(AnimalSpeciesService);
  private readonly movebankService = inject(MovebankService);
  private readonly esriService = inject(EsriService);
  private readonly esriAuth = inject(EsriAuthService);
  private readonly desktopService = inject(DesktopService);
  private readonly deviceConnections = inject(DeviceConnectionService);
  private readonly motionFileService = inject(MotionFileService);
  private readonly motionSessions = inject(MotionSessionService);
  private readonly deadReckoningSessions = inject(DeadReckoningSessionService);
  private readonly deadReckoningControl = inject(DeadReckoningControlService);
  private readonly sharedMotionNotifications = inject(SharedMotionNotificationService);

  /**
   * Raised by loadData and lowered by loadMoreData, so each round of loading releases the second
   * stage once.
   */
  private readonly readyToLoadMore = signal(false);

  constructor() {
    // Loading runs untracked, so that signals read inside the many services do not become triggers
    // of this effect. A failed dashboard request also ends its loading state and lets the rest
    // proceed.
    effect(() => {
      if (this.readyToLoadMore() && !this.dashboardService.isLoading()) untracked(() => this.loadMoreData());
    });
  }

  /**
   * Meant to run once, at the start. The notice handles come first, so that messages from the
   * earliest requests have somewhere to go, and the subscriptions precede loadData, so that events
   * during loading are not missed.
   */
  init(): void {
    if (this.road.isLocal) this.setNoticeHandles();
    this.loadMap();
    // A page that has opened already keeps its own title.
    if (!this.router.navigated) this.title.setTitle(environment.title);
    if (this.road.isLocal) this.desktopSubscription();
    this.loadData();
  }

  /**
   * Can be called repeatedly, because MapScriptService ignores calls while the script is loaded or
   * on its way and tries again after a failure.
   */
  loadMap(): void {
    this.mapScript.load();
  }

  /** Loads all data again. The open page stays, with all that the user has begun on it. */
  reload(): void {
    // Does nothing in a browser without a bridge.
    if (!this.road.isLocal) return;
    this.changes.everythingChanged();
    this.loadMap();
    this.loadData();
    // Motion sessions are requested here but not by init.
    this.motionSessions.load();
    // At the start signInAtStartUp takes care of this session, so a reload has to ask for it
    // separately.
    if (this.esriAuth.available) void this.esriAuth.loadSession();
    // Not injected earlier: the store starts to load as soon as it exists, also on pages that need no sign-in.
    const templates = this.injector.get(ScheduleTemplatesProviderService, null);
    // The lookup falls back to null, so a missing provider skips this step and does not throw.
    if (templates) runNow(templates.refresh());
  }

  /**
   * The interceptor is a plain imported object outside dependency injection, so the services it
   * needs for showing messages are handed to it here.
   */
  private setNoticeHandles(): void {
    desktopInterceptor.setHandles({
      info: (text) => this.snackbar.info(text),
      error: (text) => this.snackbar.error(text),
      success: (text) => this.snackbar.success(text),
      // All ids go into a single request for collars, so the user gets one dialog for the whole
      // list.
      permissionRequest: (ids) =>
        this.itemService.openRequestDevicePermissionModal([{ target: 'collar', ids, useGenericRecipientText: true }]),
      onlineOnly: (text) => this.desktopService.showOnlineOnlyError(text),
    });
  }

  /**
   * Called from init and not from reload, since a second subscription to onNumbersGiven would
   * handle each event twice.
   */
  private desktopSubscription(): void {
    this.deviceConnections.subscribe();
    this.desktopService.subscribe();
    // An event arrives as a list of arguments, of which the first is used.
    this.road.on('app', 'onNumbersGiven').subscribe(([given]) => this.changes.numbersGiven(given));
    this.deadReckoningControl.subscribe();
  }

  /**
   * The effect runs only after this method has returned, so it sees the loading state that the
   * dashboard request has left behind.
   */
  private loadData(): void {
    this.dashboardService.load();
    if (this.road.isLocal) {
      // Requested ahead of the other kinds on a local host, which is why loadMoreData leaves
      // animals out there.
      this.collections.animal.getAll();
      this.desktopService.load();
      this.deviceConnections.load();
    }
    this.userService.load();
    this.readyToLoadMore.set(true);
  }

  private loadMoreData(): void {
    // If the flag stayed up, any later loading of the dashboard alone would bring on all these
    // requests again when it finished.
    this.readyToLoadMore.set(false);
    this.esriService.load();
    this.deviceDataService.load();
    this.speciesService.load();
    this.movebankService.load();
    for (const kind of loadOrder) {
      // In a browser animals are loaded here with the rest. On a local host loadData has already
      // requested them.
      if (kind !== 'animal' || !this.road.isLocal) this.collections.of(kind).getAll();
    }
    this.deadReckoningSessions.load();
    this.motionFileService.loadSharepointFiles();
    // Requested only without a local host.
    if (!this.road.isLocal) this.sharedMotionNotifications.load();
  }
}
