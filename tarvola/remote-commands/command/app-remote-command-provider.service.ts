/*
 * Answers what the selected collars are, what they are fitted with and what can be sent to them,
 * as streams that follow one signal, selectedCollarIds. Records are computed from the item cache
 * and the catalogue and turned into streams by valuesOf. Questions to the cloud go through lookUp,
 * which asks anew for each selection and shares the last answer. With isRemote false, parameters
 * and schedules come from the terminal methods, which join catalogue and cloud, and there are no
 * device commands.
 */
import { computed, inject, Injectable, type Signal, signal, untracked } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import {
  catchError,
  combineLatest,
  defer,
  distinctUntilChanged,
  filter,
  forkJoin,
  map,
  type Observable,
  of,
  shareReplay,
  startWith,
  switchMap,
} from 'rxjs';
import type {
  CustomerNewRemoteCommandDto,
  RemoteParameterDto,
  RemoteSchedulesDto,
} from '#common/records/schedules/command';
import { RoadService } from '#web/core/bridge/road.service';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { DeviceStorageRestService } from '#web/items/catalogue/device-storage-rest.service';
import { ItemRestService } from '#web/items/item/item-rest.service';
import { ItemService } from '#web/items/item/item.service';
import { withBeaconBand } from '#web/parameters/view/beacon-band';
import { sortedJson } from '#web/shared/schedules/schedule-helper';
import { askingAgain } from './ask-again';
import type { DeviceFeatures, Lookup, RemoteCommandProvider } from './remote-command-provider';
import { RemoteCommandRestService } from './remote-command-rest.service';
import { terminalParameters, terminalSchedules } from './terminal-offers';

/**
 * Compares by content, so two separate arrays that both hold [7, 9] count as the same.
 */
const isSame = <Value>(first: Value, second: Value) => sortedJson(first) === sortedJson(second);

/** Unlike a plain `toObservable`, it gives a new subscriber the present value at once. */
function valuesOf<Value>(source: Signal<Value>): Observable<Value> {
  // The emitted value is ignored and the signal read again, because toObservable emits through an
  // effect and can lag behind. The undefined of startWith only triggers the first read, and
  // distinctUntilChanged drops the repeat when the effect catches up.
  return toObservable(source).pipe(
    startWith(undefined),
    map(() => untracked(source)),
    distinctUntilChanged(),
  );
}

/** What the cloud, the item cache and the catalogue know of the selected collars. */
@Injectable({ providedIn: 'root' })
export class AppRemoteCommandProviderService implements RemoteCommandProvider {
  private readonly road = inject(RoadService);
  private readonly askAgain = askingAgain();
  private readonly cache = inject(ItemEntityServices);
  private readonly catalogue = inject(DeviceDataService);
  private readonly deviceStorage = inject(DeviceStorageRestService);
  private readonly items = inject(ItemRestService);
  private readonly itemService = inject(ItemService);
  private readonly rest = inject(RemoteCommandRestService);

  readonly isAdmin = false;
  readonly isRemote = signal(true);
  /**
   * Setting another array with the same content keeps the old one. lookUp relies on this, as it
   * tells a current answer from a late one by array identity.
   */
  readonly selectedCollarIds = signal<number[] | undefined>(undefined, { equal: isSame });
  readonly selectedCollarIds$ = valuesOf(this.selectedCollarIds);

  /**
   * Without a selection the test yields undefined and the list is empty. The order is that of the
   * cache, not of the selection.
   */
  private readonly selectedCollars = computed(() =>
    this.cache.collar.entities().filter(({ id }) => this.selectedCollarIds()?.includes(id)),
  );
  readonly selectedCollars$ = valuesOf(this.selectedCollars);
  readonly selectedDropOffs$ = valuesOf(
    computed(() => {
      const ids = this.selectedCollars().flatMap((collar) => [collar.internalDropOffId, collar.externalDropOffId]);
      return this.cache.dropOff.entities().filter(({ id }) => ids.includes(id));
    }),
  );
  readonly cameraResponse$ = valuesOf(
    computed(() =>
      Object.fromEntries(
        this.selectedCollars().flatMap(({ id, cameraId }) => {
          // A collar without a camera gets no entry at all, rather than an empty one.
          if (cameraId == null) return [];
          // Of a camera that is not the user's, its number still tells the type.
          const foreign = { id: cameraId, deviceTypeId: this.catalogue.cameraType(cameraId)?.id };
          return [[id, this.cache.camera.byId().get(cameraId) ?? foreign] as const];
        }),
      ),
    ),
  );

  readonly isDeviceDataLoading = this.catalogue.isLoading;
  readonly deviceClasses$ = valuesOf(this.catalogue.deviceClasses);
  readonly deviceTypes$ = valuesOf(this.catalogue.deviceTypes);
  readonly parameters$ = valuesOf(this.catalogue.parameters);
  readonly parameterSubsystems$ = valuesOf(this.catalogue.parameterSubsystems);
  readonly parameterCategories$ = valuesOf(this.catalogue.parameterCategories);

  /**
   * The isRemote signal is read when the question is asked. Changing it starts no new question by
   * itself.
   */
  readonly remoteParameters$ = this.lookUp((ids) =>
    this.isRemote() ? this.rest.getRemoteParameters(ids) : this.terminalParameters(ids),
  );
  readonly remoteSchedules$ = this.lookUp((ids) =>
    this.isRemote() ? this.rest.getRemoteSchedules(ids) : this.terminalSchedules(ids),
  );
  /**
   * A terminal has no device commands to offer, so the answer is null without a request.
   */
  readonly remoteDeviceCommands$ = this.lookUp((ids) =>
    this.isRemote() ? this.rest.getRemoteCommands(ids) : of(null),
  );

  private readonly collarsById$ = valuesOf(this.cache.collar.byId);
  /**
   * An empty cache is taken as not yet loaded and waited out. After that only a change in the
   * firmware ids asks again, so other edits to a collar cost no request.
   */
  readonly availableDeviceFeatures$ = this.lookUp((ids) =>
    this.collarsById$.pipe(
      filter((collars) => collars.size > 0),
      map((collars) => ids.map((id) => collars.get(id)?.firmwareVersionId)),
      distinctUntilChanged(isSame),
      switchMap((firmwareIds) => this.features(ids, firmwareIds)),
    ),
  );

  validateRemoteCommand(command: CustomerNewRemoteCommandDto): Observable<unknown> {
    return this.rest.validateRemoteCommand(command);
  }

  getCurrentAnimalNameOfCollarId(collarId: number): string | undefined {
    return this.itemService.getCurrentAnimalNameOfCollarId(collarId);
  }

  /**
   * Asks once for each selection, however many listen, and again after a failure or once the shell is back online. A
   * newer question drops the pending answer.
   */
  private lookUp<Value>(ask: (ids: number[]) => Lookup<Value>): Lookup<Value> {
    // The startWith lets combineLatest emit before the shell has ever come back online. Field
    // initialisers call this method, so road, askAgain and selectedCollarIds$ must stay declared
    // above them.
    const returns$ = this.road.on('app', 'onSwitchToOnline').pipe(startWith(undefined));
    // The defer makes a repeated request call ask again instead of reusing the old observable. On
    // a failure undefined goes out at once, so that listeners do not keep the former answer during
    // the pause, and the same handler guards the repeat too.
    const answers = (ids: number[]) =>
      defer(() => ask(ids)).pipe(
        catchError((failure, request) => this.askAgain(failure, request).pipe(startWith(undefined))),
        // The stream of the selection follows a moment later.
        filter(() => ids === this.selectedCollarIds()),
      );
    // No selection or an empty one gives null, while a failure gives undefined. The replay keeps
    // its source subscribed after the last listener has gone.
    return combineLatest([this.selectedCollarIds$, returns$]).pipe(
      switchMap(([ids]) => (ids?.length ? answers(ids) : of(null))),
      shareReplay(1),
    );
  }

  private terminalParameters(ids: number[]): Observable<RemoteParameterDto[]> {
    // The cached records come without parameters.
    const records = ids.map((id) => this.items.get('collar', id).pipe(catchError(() => of(undefined))));
    // One record that fails becomes undefined and does not fail the forkJoin, which emits when all
    // have completed. An empty id list would complete it without a value, but lookUp never asks
    // with one. If the catalogue yields no offers, the cloud is asked instead.
    return combineLatest([this.selectedCollars$, this.deviceTypes$, this.parameters$, forkJoin(records)]).pipe(
      map(([collars, types, parameters, devices]) =>
        withBeaconBand(terminalParameters(collars, types, parameters), devices, parameters),
      ),
      distinctUntilChanged(isSame),
      switchMap((offers) => (offers.length > 0 ? of(offers) : this.rest.getRemoteParameters(ids))),
    );
  }

  private terminalSchedules(ids: number[]): Observable<RemoteSchedulesDto> {
    const byDeviceType = combineLatest([this.selectedCollars$, this.deviceTypes$]).pipe(
      map((sources) => terminalSchedules(...sources)),
    );
    // The cloud's answer counts only if some entry names a collar: a list with [7] is used, while
    // nothing but empty lists falls back to the device types. A failure falls back too, so lookUp
    // does not see it and does not ask again.
    return this.rest.getRemoteSchedules(ids).pipe(
      switchMap((offers) => (Object.values(offers).some((collars) => collars?.length) ? of(offers) : byDeviceType)),
      catchError(() => byDeviceType),
    );
  }

  private features(collarIds: number[], firmwareIds: (string | undefined)[]): Lookup<DeviceFeatures[]> {
    // Both arrays run in parallel, so the index links a collar to its firmware. For collars [5, 8,
    // 9] with firmware ['a', 'a', undefined] only 'a' is requested, once; 5 and 8 share its
    // features and 9 gets an empty list.
    const wanted = [...new Set(firmwareIds.filter((id) => id != null))];
    const versions$ = wanted.length > 0 ? this.deviceStorage.getFirmwareVersionByIds(wanted) : of([]);
    return versions$.pipe(
      map((versions) =>
        collarIds.map((idDevice, index) => ({
          idDevice,
          features: versions.find(({ id }) => id === firmwareIds[index])?.availableDeviceFeatures ?? [],
        })),
      ),
    );
  }
}
