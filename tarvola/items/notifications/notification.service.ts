import { computed, inject, Injectable, signal } from '@angular/core';
import { finalize, map, type Observable, switchMap, tap } from 'rxjs';
import {
  type NewNotificationAddressDto,
  type NewNotificationRuleDto,
  NOTIFICATION_SWITCHES,
  type NotificationAddressDto,
  type NotificationRuleDto,
} from '#common/records/account/notification';
import { allSettled } from '#web/core/requests/all-settled';
import { runNow } from '#web/core/requests/run-now';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { ItemEntityServices } from '../cache/item-entity-services';
import { NotificationRestService } from './notification-rest.service';

const everyEvent = Object.fromEntries(NOTIFICATION_SWITCHES.map((name) => [name, true]));

export function addressOf(rule: NotificationRuleDto): NotificationAddressDto {
  return {
    addressId: rule.notificationAddressId,
    value: rule.notificationAddressValue ?? '',
    type: rule.notificationAddressType ?? 'EMAIL',
  };
}

/** The rules that tie an address to a collar or trap. They live on the cached devices, so every change reloads those. */
@Injectable({ providedIn: 'root' })
export class NotificationService {
  private readonly transport = inject(NotificationRestService);
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly snackbar = inject(SnackbarService);

  readonly addressesMap = computed(() => {
    const devices = [...this.itemEntityServices.collar.entities(), ...this.itemEntityServices.trap.entities()];
    return this.generateAddressMap(devices.flatMap((device) => device.notifications ?? []));
  });

  /** How many percent of the rules that are being added have had their answers. */
  readonly progress = signal<number | undefined>(undefined);

  readonly addresses = computed(() => [...this.addressesMap().values()].map(([first]) => addressOf(first)));

  generateAddressMap(rules: readonly NotificationRuleDto[]): Map<number, NotificationRuleDto[]> {
    const byAddress = new Map<number, NotificationRuleDto[]>();
    for (const rule of rules) {
      byAddress.set(rule.notificationAddressId, [...(byAddress.get(rule.notificationAddressId) ?? []), rule]);
    }
    return byAddress;
  }

  addAddress(address: NewNotificationAddressDto): Observable<NotificationAddressDto> {
    return runNow(this.transport.addAddress(address));
  }

  addAddressAndRules(address: NewNotificationAddressDto, deviceIds: readonly number[]): void {
    runNow(this.addAddress(address).pipe(tap(({ addressId }) => this.addRules(deviceIds, addressId))));
  }

  addRule({ collarId, notificationAddressId }: NewNotificationRuleDto): void {
    this.addRules([collarId], notificationAddressId);
  }

  /** The devices are of one kind. They are reloaded also when a rule fails, for the others have been stored. */
  addRules(deviceIds: readonly number[], notificationAddressId: number): void {
    if (deviceIds.length === 0) return;
    let answers = 0;
    const countAnswer = () => this.progress.set((++answers / deviceIds.length) * 100);
    const add = (collarId: number) =>
      this.transport.addRule({ collarId, notificationAddressId, ...everyEvent }).pipe(finalize(countAnswer));
    const reload = (areAllStored: boolean) => allSettled([this.reload(deviceIds)]).pipe(map(() => areAllStored));

    this.progress.set(0);
    allSettled(deviceIds.map(add))
      .pipe(
        switchMap(reload),
        finalize(() => this.progress.set(undefined)),
      )
      .subscribe((areAllStored) => areAllStored && this.snackbar.success('Added notification rule successfully.'));
  }

  deleteRule({ id, collarId }: NotificationRuleDto): void {
    runNow(this.transport.deleteRule(id).pipe(tap(() => this.cacheOf(collarId).refresh(collarId))));
  }

  deleteRules(rules: readonly NotificationRuleDto[]): void {
    if (rules.length === 0) return;
    const reload = () => this.cacheOf(rules[0].collarId).getAll();
    runNow(this.transport.deleteRules(rules.map(({ id }) => id)).pipe(tap(reload)));
  }

  private reload(deviceIds: readonly number[]): Observable<unknown> {
    const [id] = deviceIds;
    return deviceIds.length === 1 ? this.cacheOf(id).refresh(id) : this.cacheOf(id).getAll();
  }

  private cacheOf(deviceId: number) {
    return this.itemEntityServices.of(this.itemEntityServices.trap.byId().has(deviceId) ? 'trap' : 'collar');
  }
}
