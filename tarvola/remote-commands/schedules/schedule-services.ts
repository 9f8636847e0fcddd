import { computed, inject, Injectable, type Provider, signal, untracked } from '@angular/core';
import { map, NEVER, type Observable, race, take } from 'rxjs';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { VirtualFenceService } from '#web/map/virtual-fence/virtual-fence.service';
import { ScheduleHelper } from '#web/shared/schedules/schedule-helper';
import { filterSchedules } from '../model/filter-schedules';
import { isRuleScheduleType, type ScheduleKey, scheduleTypeLabel } from '../model/schedule-types';
import { CameraScheduleService } from './services/camera-schedule.service';
import {
  CommunicationScheduleService,
  DuvrinGpsScheduleService,
  ExternalSensorScheduleService,
  GpsScheduleService,
  ProximityScheduleService,
  VhfScheduleService,
  VirtualFenceScheduleService,
} from './services/per-type-schedule.services';
import type { ScheduleService } from './services/schedule.service';

export interface InitializeOptions {
  /** The schedules count as edits, and so go into the command. */
  markEdited?: boolean;
  /** The schedules are not the device's own, and so count as changed. */
  keepDefaultsEmpty?: boolean;
  isRemote?: boolean;
  /** They go to a connected device itself, which has to keep some of them. */
  isConnected?: boolean;
  /** The shell writes them, to a connected device or to a terminal. */
  isWrittenByShell?: boolean;
}

const keptByDevices: readonly ScheduleType[] = ['GPS', 'VHF', 'DUVRIN_GPS'];

/**
 * The schedule services by type. All editors share them, and the one that opened last owns them: it finds nothing of its
 * predecessor's, and gets nothing that the predecessor has asked for.
 */
@Injectable({ providedIn: 'root' })
export class ScheduleServices {
  readonly COMMUNICATION = inject(CommunicationScheduleService);
  readonly VHF = inject(VhfScheduleService);
  readonly PROXIMITY = inject(ProximityScheduleService);
  readonly GPS = inject(GpsScheduleService);
  readonly DUVRIN_GPS = inject(DuvrinGpsScheduleService);
  readonly EXTERNAL_SENSOR_RECEIVER = inject(ExternalSensorScheduleService);
  readonly VIRTUAL_FENCE = inject(VirtualFenceScheduleService);
  /** Only watched here; its hosts initialise it themselves. */
  readonly VIRTUAL_FENCE_MAP = inject(VirtualFenceService);
  readonly CAMERA = inject(CameraScheduleService);

  readonly ruleBased: readonly ScheduleService[] = ScheduleHelper.services()
    .filter(isRuleScheduleType)
    .map((type) => this[type]);
  /** In the order of a command's schedules. */
  readonly all = [...this.ruleBased, this.CAMERA];

  /** A command's dialog has all editing services to itself: the page beneath it must load nothing into them. */
  readonly isCommandOpen = signal(false);
  /** The schedules that the host gave as the device's current ones. */
  readonly defaultSchedules = signal<readonly ScheduleDto[]>([]);
  readonly hasAnyEmptySchedule = computed(() => this.ruleBased.some((service) => service.isEmptyScheduleSignal()));
  readonly editedServices = computed(() => this.all.filter((service) => service.isEdited()));
  readonly filledServices = computed(() => this.all.filter((service) => service.isFilledAndChanged()));
  /** Names the first edited schedule or fence that cannot be sent, and says why. */
  readonly objection = computed(() => {
    const unsound = this.editedServices().find((service) => service.objection());
    return unsound
      ? `${scheduleTypeLabel(unsound.scheduleType)} Schedule: ${unsound.objection()}`
      : this.VIRTUAL_FENCE_MAP.objection();
  });

  /** 1 for each filled schedule and for a changed fence: the badges of the schedule categories. */
  readonly filledCountByKey = computed((): Partial<Record<ScheduleKey, number>> => {
    const keys: ScheduleKey[] = this.filledServices().map((service) => service.scheduleType);
    if (this.VIRTUAL_FENCE_MAP.isVirtualFenceChanged()) keys.push('VIRTUAL_FENCE_MAP');
    return Object.fromEntries(keys.map((key) => [key, 1]));
  });

  readonly filterSchedules = filterSchedules;

  /** The schedules that a command or a write to a device carries. */
  filledSchedules(): ScheduleDto[] {
    return this.filledServices().map((service) => service.toDeviceSchedule());
  }

  /** The devices hold this schedule now. */
  markStored(schedule: ScheduleDto): void {
    this.serviceOf(schedule.scheduleType)?.markStored(schedule);
  }

  /** Safe to call from an effect. */
  initializeSchedules(schedules: readonly ScheduleDto[] | null | undefined, options: InitializeOptions = {}): void {
    const { markEdited = false, keepDefaultsEmpty = false, isRemote = false, isConnected = false } = options;
    const { isWrittenByShell = isConnected } = options;
    untracked(() => {
      this.setSchedulesMandatory(isConnected ? keptByDevices : []);
      for (const service of this.all) {
        service.isRemote.set(isRemote);
        service.isWrittenByShell.set(isWrittenByShell);
      }
      this.resetSchedules();
      if (!keepDefaultsEmpty) this.defaultSchedules.set(schedules ?? []);

      for (const { scheduleType, rules, cameraScheduleRules } of filterSchedules(schedules ?? [])) {
        if (scheduleType === 'CAMERA') {
          this.CAMERA.initialize(cameraScheduleRules ?? [], markEdited, keepDefaultsEmpty);
        } else if (isRuleScheduleType(scheduleType)) {
          this[scheduleType].initialize(rules ?? [], markEdited, keepDefaultsEmpty);
        }
      }
    });
  }

  /** Takes the schedules that the devices hold now. Edits stay where they differ. Safe to call from an effect. */
  follow(
    schedules: readonly ScheduleDto[] | null | undefined,
    differing?: Pick<ReadonlySet<ScheduleKey>, 'has'>,
  ): void {
    untracked(() => {
      this.defaultSchedules.set(schedules ?? []);
      const stored = new Map(filterSchedules(schedules ?? []).map((schedule) => [schedule.scheduleType, schedule]));
      const doDiffer = (type: ScheduleKey) => differing?.has(type) ?? false;
      for (const service of this.ruleBased) {
        service.follow(stored.get(service.scheduleType)?.rules, doDiffer(service.scheduleType));
      }
      this.CAMERA.follow(stored.get('CAMERA')?.cameraScheduleRules, doDiffer('CAMERA'));
    });
  }

  /**
   * Loads the rules of a template or a file into the editor of a type, and tells whether there were any. An answer that
   * comes after the user or another owner has changed that schedule is dropped, which gives undefined.
   */
  loadSchedule(
    type: ScheduleType,
    answer: Observable<ScheduleDto | null | undefined>,
  ): Observable<boolean | undefined> {
    const change$: Observable<void> = this.serviceOf(type)?.rulesChanged$ ?? NEVER;
    return race(answer.pipe(map((schedule) => ({ schedule }))), change$).pipe(
      take(1),
      map((arrived) => (arrived ? this.loadRules(type, arrived.schedule) : undefined)),
    );
  }

  setSchedulesMandatory(types: readonly ScheduleType[]): void {
    for (const service of this.ruleBased) service.config.isMandatory = types.includes(service.scheduleType);
  }

  resetSchedules(): void {
    untracked(() => {
      this.defaultSchedules.set([]);
      for (const service of this.all) {
        service.onRemoveSchedule();
        service.removeDefaultSchedule();
      }
    });
  }

  discardEdits(): void {
    for (const service of this.all) {
      service.onRemoveSchedule();
      service.setToDefaultSchedule();
    }
  }

  private serviceOf(type: ScheduleType | undefined) {
    return this.all.find(({ scheduleType }) => scheduleType === type);
  }

  private loadRules(type: ScheduleType, schedule: ScheduleDto | null | undefined): boolean {
    if (type === 'CAMERA' && schedule?.cameraScheduleRules?.length) {
      this.CAMERA.loadRules(schedule.cameraScheduleRules);
    } else if (isRuleScheduleType(type) && schedule?.rules?.length) {
      this[type].loadRules(schedule.rules);
    } else {
      return false;
    }
    return true;
  }
}

/** For the `providers` of a view whose schedules must leave those of the editors alone. */
export function provideOwnSchedules(): Provider[] {
  return [
    ScheduleServices,
    CommunicationScheduleService,
    VhfScheduleService,
    ProximityScheduleService,
    GpsScheduleService,
    DuvrinGpsScheduleService,
    ExternalSensorScheduleService,
    VirtualFenceScheduleService,
    CameraScheduleService,
  ];
}
