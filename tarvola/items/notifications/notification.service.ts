/*
 * Adds and deletes notification rules and derives the known addresses from the rules on cached
 * devices. There is no separate store of addresses: addressesMap and addresses are computed from
 * the collar and trap caches. Hence each change to rules ends with a refresh of one device or a
 * reload of its whole kind, and the views follow from there. Adding runs as a series with
 * progress, while deleting several rules is a single request.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { finalize, map, type Observable, reduce, switchMap, tap } from 'rxjs';
import {
  type NewNotificationAddressDto,
  type NewNotificationRuleDto,
  NOTIFICATION_SWITCHES,
  type NotificationAddressDto,
  type NotificationRuleDto,
} from '#common/records/account/notification';
import { allSettled } from '#web/core/requests/all-settled';
import { RequestSeries } from '#web/core/requests/request-series';
import { runNow } from '#web/core/requests/run-now';
import { EndingService } from '#web/core/services/ending.service';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { ItemEntityServices } from '../cache/item-entity-services';
import { NotificationRestService } from './notification-rest.service';

/** A page that sends a thousand requests in one go stands still for as long as that takes. */
const requestsAtOnce = 20;

/**
 * A new rule starts with each of the switches on.
 */
const everyEvent = Object.fromEntries(NOTIFICATION_SWITCHES.map((name) => [name, true]));

/**
 * Rebuilds an address from the copy of its data on a rule. Without a type it counts as an email.
 */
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
  private readonly series = inject(RequestSeries);
  private readonly ending = inject(EndingService);

  readonly addressesMap = computed(() => {
    const devices = [...this.itemEntityServices.collar.entities(), ...this.itemEntityServices.trap.entities()];
    return this.generateAddressMap(devices.flatMap((device) => device.notifications ?? []));
  });

  /** How many percent of the rules that are being added have had their answers. */
  readonly progress = signal<number | undefined>(undefined);

  /**
   * One rule per address is enough, as the list behind each id is never empty.
   */
  readonly addresses = computed(() => [...this.addressesMap().values()].map(([first]) => addressOf(first)));

  /**
   * Groups rules by address and keeps their order: rules a, b and c for addresses 7, 9 and 7 give
   * 7 → [a, c] and 9 → [b].
   */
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

  /**
   * The rules wait for the answer, since the id of the address comes with it. If the address
   * fails, no rules are sent.
   */
  addAddressAndRules(address: NewNotificationAddressDto, deviceIds: readonly number[]): void {
    const added = this.ending.during(() => this.addAddress(address));
    runNow(added.pipe(tap(({ addressId }) => this.addRules(deviceIds, addressId))));
  }

  addRule({ collarId, notificationAddressId }: NewNotificationRuleDto): void {
    this.addRules([collarId], notificationAddressId);
  }

  /** The devices are of one kind. They are reloaded also when a rule fails, for the others have been stored. */
  addRules(deviceIds: readonly number[], notificationAddressId: number): void {
    // An empty list would give reduce() nothing to emit, and there would be no first id by which
    // to choose a cache.
    if (deviceIds.length === 0) return;
    // Each request is settled on its own and yields whether it was stored, so one failure does not
    // end the series for the other devices.
    const add = (collarId: number) =>
      allSettled([this.transport.addRule({ collarId, notificationAddressId, ...everyEvent })]);

    this.progress.set(0);
    this.series
      .send(deviceIds, add, requestsAtOnce)
      .pipe(
        map((isStored, index) => {
          // The index counts answers from 0, so the second of four gives (1 + 1) / 4 * 100 = 50.
          // finalize() clears the value at the end, also after an error.
          this.progress.set(((index + 1) / deviceIds.length) * 100);
          return isStored;
        }),
        reduce((areAllStored, isStored) => areAllStored && isStored),
        switchMap((areAllStored) => allSettled([this.reload(deviceIds)]).pipe(map(() => areAllStored))),
        finalize(() => this.progress.set(undefined)),
      )
      .subscribe((areAllStored) => areAllStored && this.snackbar.success('Added notification rule successfully.'));
  }

  /**
   * The collarId of a rule may belong to a trap as well, so the cache is looked up first.
   */
  deleteRule({ id, collarId }: NotificationRuleDto): void {
    runNow(this.transport.deleteRule(id).pipe(tap(() => this.cacheOf(collarId).refresh(collarId))));
  }

  /**
   * The first rule decides which cache is reloaded, so the rules must all belong to devices of one
   * kind.
   */
  deleteRules(rules: readonly NotificationRuleDto[]): void {
    if (rules.length === 0) return;
    const reload = () => this.cacheOf(rules[0].collarId).getAll();
    runNow(this.transport.deleteRules(rules.map(({ id }) => id)).pipe(tap(reload)));
  }

  /**
   * A single device is refreshed alone; for two or more, one request for the whole kind replaces
   * one per device.
   */
  private reload(deviceIds: readonly number[]): Observable<unknown> {
    const [id] = deviceIds;
    return deviceIds.length === 1 ? this.cacheOf(id).refresh(id) : this.cacheOf(id).getAll();
  }

  /**
   * An id that is not among the cached traps counts as a collar, even when neither cache knows it.
   */
  private cacheOf(deviceId: number) {
    return this.itemEntityServices.of(this.itemEntityServices.trap.byId().has(deviceId) ? 'trap' : 'collar');
  }
}
