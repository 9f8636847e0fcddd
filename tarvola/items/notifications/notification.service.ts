import { computed, inject, Injectable } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import {
  type NewNotificationAddressDto,
  type NewNotificationRuleDto,
  NOTIFICATION_SWITCHES,
  type NotificationAddressDto,
  type NotificationRuleDto,
} from '#common/records/account/notification';
import { allSettled } from '#web/core/requests/all-settled';
import { runNow } from '#web/core/requests/run-now';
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

  readonly addressesMap = computed(() => {
    const devices = [...this.itemEntityServices.collar.entities(), ...this.itemEntityServices.trap.entities()];
    return this.generateAddressMap(devices.flatMap((device) => device.notifications ?? []));
  });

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

  addRule(rule: NewNotificationRuleDto): void {
    runNow(this.transport.addRule(rule).pipe(tap(() => this.cacheOf(rule.collarId).refresh(rule.collarId))));
  }

  /** The devices are of one kind. They are reloaded also when a rule fails, for the others have been stored. */
  addRules(deviceIds: readonly number[], notificationAddressId: number): void {
    if (deviceIds.length === 0) return;
    const rules = deviceIds.map((collarId) => ({ collarId, notificationAddressId, ...everyEvent }));
    allSettled(rules.map((rule) => this.transport.addRule(rule))).subscribe(() => this.cacheOf(deviceIds[0]).getAll());
  }

  deleteRule({ id, collarId }: NotificationRuleDto): void {
    runNow(this.transport.deleteRule(id).pipe(tap(() => this.cacheOf(collarId).refresh(collarId))));
  }

  deleteRules(rules: readonly NotificationRuleDto[]): void {
    if (rules.length === 0) return;
    const reload = () => this.cacheOf(rules[0].collarId).getAll();
    runNow(this.transport.deleteRules(rules.map(({ id }) => id)).pipe(tap(reload)));
  }

  private cacheOf(deviceId: number) {
    return this.itemEntityServices.of(this.itemEntityServices.trap.byId().has(deviceId) ? 'trap' : 'collar');
  }
}
