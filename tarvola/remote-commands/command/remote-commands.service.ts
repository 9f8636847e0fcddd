import { computed, inject, Injectable, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, debounceTime, EMPTY, filter, map, type Observable } from 'rxjs';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type {
  CustomerNewRemoteCommandDto,
  RemoteParameterDto,
  RemoteSchedulesDto,
} from '#common/records/schedules/command';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import { ParameterFilter } from '#web/parameters/view/parameter-filter';
import type { BasicOrAdvanced, UserOrFactory } from '#web/parameters/view/parameter-view-types';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { isDeviceOrbethCedarGlobalstar } from '../model/device-constraint-context';
import { scheduleTypeLabel } from '../model/schedule-types';
import { ScheduleServices } from '../schedules/schedule-services';
import { isGsm, permanentEndDate, withPermanentEnd } from './permanent-end';
import { RemoteCommandProviderService } from './remote-command-provider';

const validationPauseMilliseconds = 2000;

/** The remote command that is being edited, and what the selected collars allow in it. */
@Injectable({ providedIn: 'root' })
export class RemoteCommandsService {
  private readonly provider = inject(RemoteCommandProviderService, { optional: true });
  private readonly schedules = inject(ScheduleServices);
  private readonly parameterStore = inject(ParameterDataService);
  private readonly snackbar = inject(SnackbarService);
  private readonly fence = this.schedules.VIRTUAL_FENCE_MAP;

  readonly userOrFactory = signal<Exclude<UserOrFactory, 'all'>>('customer');
  readonly basicOrAdvanced = signal<BasicOrAdvanced>('basic');
  /** Switches the limits of collars without the short header off. */
  readonly ignoreShortHeaderMessage = signal(false);

  readonly availableDeviceFeatures = toSignal(this.provider?.availableDeviceFeatures$ ?? EMPTY);
  readonly selectedCollars = toSignal(this.provider?.selectedCollars$ ?? EMPTY);
  readonly parameters = toSignal(this.provider?.parameters$ ?? EMPTY);
  /** The parameters that may be set on the selection, each with the collars that take it. */
  readonly deviceTypeParameterConfig = toSignal(this.provider?.remoteParameters$ ?? EMPTY);
  private readonly deviceTypes = toSignal(this.provider?.deviceTypes$ ?? EMPTY);
  private readonly cameraResponse = toSignal(this.provider?.cameraResponse$ ?? EMPTY);

  readonly selectedCollarIds = computed(() => this.provider?.selectedCollarIds() ?? []);
  /** The records lag behind the selection, so those of collars that have left it are dropped. */
  readonly selectedRecords = computed(() =>
    (this.selectedCollars() ?? []).filter(({ id }) => this.selectedCollarIds().includes(id)),
  );

  /** A collar counts as one until its firmware is known. Where that cannot be found out, there is no limit. */
  readonly collarsWithNoShortHeaderFormat = computed(() => {
    const known = this.availableDeviceFeatures();
    if (known === undefined) return [];
    const capable = (known ?? []).filter(({ features }) => features.includes('SHORT_HEADER_MESSAGE_FORMAT'));
    return this.selectedCollarIds().filter((id) => !capable.some(({ idDevice }) => idDevice === id));
  });
  readonly hasNotShortHeaderFormat = computed(() => this.collarsWithNoShortHeaderFormat().length > 0);
  /** One collar is enough. It counts until its firmware is known, because editors clear a trigger that no collar has. */
  readonly hasHighActivityCameraTrigger = computed(() =>
    this.selectedCollarIds().some((id) => {
      const known = this.availableDeviceFeatures()?.find(({ idDevice }) => idDevice === id);
      return !known || known.features.includes('HIGH_ACTIVITY_CAMERA_TRIGGER');
    }),
  );
  readonly hasMultipleCameraTypes = computed(() => {
    const typeIds = this.selectedCollarIds().map((id) => this.cameraResponse()?.[id]?.deviceTypeId);
    return (this.deviceTypes() ?? []).filter(({ id }) => typeIds.includes(id)).length > 1;
  });
  readonly isGsmSelected = computed(() => this.selectedRecords().some(isGsm));
  readonly isGlobalstarSelected = computed(() =>
    this.selectedRecords().some(({ comType }) => comType === 'GLOBALSTAR'),
  );
  readonly isOrbethCedarGlobalstar = computed(() =>
    this.selectedRecords().some(({ comType, deviceTypeCustomerName, name }) =>
      isDeviceOrbethCedarGlobalstar({ comType, deviceTypeCustomerName: deviceTypeCustomerName ?? name }),
    ),
  );

  private readonly isScheduleEdited = computed(() => this.schedules.editedServices().length > 0);
  private readonly isParameterFilled = computed(() =>
    this.parameterStore.changedParameterDataList().some(({ data }) => data),
  );
  private readonly isFenceOrParameterChanged = computed(
    () => this.fence.isVirtualFenceChanged() || this.parameterStore.isChanged(),
  );
  /** Something differs from what was loaded. An edited schedule may be back at that, and is sent all the same. */
  readonly isChanged = computed(
    () => this.schedules.all.some((service) => service.isChanged()) || this.isFenceOrParameterChanged(),
  );
  /** There is something to send, if nothing is wrong with it. */
  readonly isFilled = computed(() => this.isScheduleEdited() || this.isFenceOrParameterChanged());

  /** A collar without the short header takes either one schedule or parameters in a command, and one release. */
  readonly isLimitedByHeader = computed(() => !this.ignoreShortHeaderMessage() && this.hasNotShortHeaderFormat());
  readonly isMaxSchedulesReached = computed(
    () => this.isLimitedByHeader() && (this.isScheduleEdited() || this.isParameterFilled()),
  );
  readonly isMaxParametersReached = computed(() => this.isLimitedByHeader() && this.isScheduleEdited());

  readonly headerNotice = computed(
    () =>
      `Please note that for [${this.collarsWithNoShortHeaderFormat().join(', ')}], schedules and parameter changes must be sent in separated commands`,
  );

  /** One command for each selected collar; none while nothing is edited. */
  readonly commands = computed(() => this.selectedCollarIds().flatMap((id) => this.commandFor(id) ?? []));

  /** Why some of the selected collars cannot take the command, although all of it is sound. */
  readonly objection = computed(() => {
    const { schedules = [], parameterDataList } = this.commands().at(0) ?? {};
    if (this.isLimitedByHeader() && schedules.length + (parameterDataList ? 1 : 0) > 1) return this.headerNotice();
    return this.hasMultipleCameraTypes() && schedules.some(({ scheduleType }) => scheduleType === 'CAMERA')
      ? 'Camera schedules can be configured only for one camera type'
      : undefined;
  });

  /** While it is subscribed, schedules and fences that not every selected collar takes are dropped. */
  readonly remoteSchedule$: Observable<void> = (this.provider?.remoteSchedules$ ?? EMPTY).pipe(
    map((offers) => this.pruneSchedules(offers)),
  );
  /** The same for parameters. It stays silent until their offers have arrived. */
  readonly remoteParameter$: Observable<void> = (this.provider?.remoteParameters$ ?? EMPTY).pipe(
    filter((offers) => offers != null),
    map((offers) => this.pruneParameters(offers)),
  );
  /** Prunes too, and delivers after each pause in the editing. */
  readonly validator$: Observable<unknown> = combineLatest([
    toObservable(this.commands),
    this.remoteSchedule$,
    this.remoteParameter$,
  ]).pipe(debounceTime(validationPauseMilliseconds));

  /** Copies, which no later edit can reach. */
  generateCommand(): CustomerNewRemoteCommandDto[] {
    return structuredClone(this.commands());
  }

  /** Loads a command's values. Unknown parameters could not be shown, and empty ones could not be sent; of two values the user's wins. */
  updateParameterDataList(entries: readonly ParameterDataEntry[], asBase = true): void {
    const loaded = new Map<string, ParameterDataEntry>();
    for (const { parameterId, data, isUserData } of entries) {
      const parameter = this.parameters()?.find(({ id }) => id === parameterId);
      if (parameter && (asBase || data) && (!loaded.has(parameterId) || (isUserData && data))) {
        loaded.set(parameterId, { parameterId, data, isUserData: parameter.isAvailableAsUserParameter });
      }
    }
    this.parameterStore.init([...loaded.values()], asBase);
  }

  private commandFor(idDevice: number): CustomerNewRemoteCommandDto | undefined {
    const userDefined = this.userOrFactory() !== 'allFactory';
    const endDate = permanentEndDate(isGsm(this.selectedRecords().find(({ id }) => id === idDevice)));
    const schedules = this.schedules
      .filledSchedules()
      .map((schedule) => ({ ...withPermanentEnd(schedule, endDate), userDefined }));
    const parameterDataList = this.parameterStore
      .updatedParameterDataList()
      .filter(({ data }) => data)
      .map((entry) => ({ ...entry, isUserData: userDefined }));

    const content = {
      ...(schedules.length > 0 && { schedules }),
      ...(parameterDataList.length > 0 && { parameterDataList }),
      ...(this.fence.isVirtualFenceChanged() && { virtualFenceConstructionRules: this.fence.constructionRules() }),
    };
    return Object.keys(content).length > 0 ? { deviceClassWithOwnIdPool: 'COLLAR', idDevice, ...content } : undefined;
  }

  private areAllSelectedIn(collarIds: readonly number[] | undefined): boolean {
    return this.selectedCollarIds().every((id) => collarIds?.includes(id));
  }

  private pruneSchedules(offers: RemoteSchedulesDto | null | undefined): void {
    if (!offers) return;
    const refused = this.schedules
      .editedServices()
      .filter(({ scheduleType }) => !this.areAllSelectedIn(offers[scheduleType]));
    const names = refused.map(({ scheduleType }) => `${scheduleTypeLabel(scheduleType)} Schedule`);
    for (const service of refused) service.onRemoveSchedule();
    const hasFence = this.fence.isVirtualFenceFilled() || !!this.fence.objection();
    if (hasFence && !this.areAllSelectedIn(offers.VIRTUAL_FENCE)) {
      this.fence.resetVirtualFence();
      names.push('Virtual Fence Map');
    }
    this.tellRemoved(names);
  }

  /** A copied command can also hold what no editor shows, because it cannot be set. */
  private pruneParameters(offers: readonly RemoteParameterDto[]): void {
    const editors = new ParameterFilter({ configs: offers, userOrFactory: this.userOrFactory(), isRemote: true });
    const settable = offers.filter(({ parameterId, availableForDevices }) => {
      const parameter = this.parameters()?.find(({ id }) => id === parameterId);
      return parameter && editors.shows(parameter) && this.areAllSelectedIn(availableForDevices);
    });
    const changes = this.parameterStore.changedParameterDataList();
    const kept = changes.filter((change) => settable.some(({ parameterId }) => parameterId === change.parameterId));
    if (kept.length === changes.length) return;
    this.parameterStore.changedParameterDataList.set(kept);
    const removed = changes.filter((change) => !kept.includes(change));
    this.tellRemoved(
      removed.map(({ parameterId }) => this.parameters()?.find(({ id }) => id === parameterId)?.name ?? parameterId),
    );
  }

  private tellRemoved(names: readonly string[]): void {
    if (names.length > 0) {
      this.snackbar.info(`Removed, because not every selected collar takes it in a command: ${names.join(', ')}.`);
    }
  }
}
