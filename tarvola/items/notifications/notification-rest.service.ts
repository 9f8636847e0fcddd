/*
 * Carries notification rules and addresses to and from the cloud. Each method gives RoadService
 * two functions for the same request, one for a bridge and one for the web API, and returns its
 * Observable. Nothing is cached here; keeping the devices up to date after a change is up to the
 * caller.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type {
  NewNotificationAddressDto,
  NewNotificationRuleDto,
  NotificationAddressDto,
  NotificationRuleDto,
} from '#common/records/account/notification';
import { RoadService } from '#web/core/bridge/road.service';
import * as webApi from '#web/rest/web/web-api';

@Injectable({ providedIn: 'root' })
export class NotificationRestService {
  private readonly road = inject(RoadService);
  private readonly notifications = inject(webApi.Notifications);

  getDevicesRules(deviceIds: number[]): Observable<NotificationRuleDto[]> {
    return this.road.call(
      (bridge) => bridge.notification.getDevicesRules(deviceIds),
      () => this.notifications.getRulesByDeviceIds(deviceIds),
    );
  }

  /**
   * The answer matters to the caller: it carries the addressId that a rule for the new address has
   * to name.
   */
  addAddress(address: NewNotificationAddressDto): Observable<NotificationAddressDto> {
    return this.road.call(
      (bridge) => bridge.notification.addAddress(address),
      () => this.notifications.addAddress(address),
    );
  }

  addRule(rule: NewNotificationRuleDto): Observable<NotificationRuleDto> {
    return this.road.call(
      (bridge) => bridge.notification.addRule(rule),
      () => this.notifications.addRule(rule),
    );
  }

  deleteRule(id: number): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.notification.deleteRule(id),
      () => this.notifications.deleteRule(id),
    );
  }

  /**
   * These are ids of rules, unlike the device ids that getDevicesRules() takes.
   */
  deleteRules(ids: number[]): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.notification.deleteRules(ids),
      () => this.notifications.deleteMultipleRules(ids),
    );
  }
}
