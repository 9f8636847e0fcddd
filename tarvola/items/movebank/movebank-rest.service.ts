/*
 * Each call to the Movebank account is put to RoadService as a pair of functions: the first asks a
 * bridge, the second the web API. Being functions, neither sends anything until it is called.
 * Callers get one Observable and need not know which way was taken, so both halves of a pair have
 * to mean the same.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { MovebankAccountDto } from '#common/records/account/forwarding';
import { RoadService } from '#web/core/bridge/road.service';
import * as webApi from '#web/rest/web/web-api';

@Injectable({ providedIn: 'root' })
export class MovebankRestService {
  private readonly road = inject(RoadService);
  private readonly movebank = inject(webApi.Movebank);

  get(): Observable<MovebankAccountDto> {
    return this.road.call(
      (bridge) => bridge.movebank.get(),
      () => this.movebank.getAccount(),
    );
  }

  /**
   * The web request names the devices too, so it sends an empty list: a new account starts with
   * none. The bridge is given just the name.
   */
  create(movebankUsername: string): Observable<MovebankAccountDto> {
    return this.road.call(
      (bridge) => bridge.movebank.set(movebankUsername),
      () => this.movebank.addAccount({ movebankUsername, deviceList: [] }),
    );
  }

  /**
   * Unlike create(), the web request leaves deviceList out, so the edit says nothing about the
   * devices.
   */
  edit(movebankUsername: string): Observable<MovebankAccountDto> {
    return this.road.call(
      (bridge) => bridge.movebank.update(movebankUsername),
      () => this.movebank.updateAccount({ movebankUsername }),
    );
  }

  delete(): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.movebank.delete(),
      () => this.movebank.deleteAccount(),
    );
  }

  addDevices(ids: number[]): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.movebank.addDevices(ids),
      () => this.movebank.activateForwardingForDevices(ids),
    );
  }

  removeDevices(ids: number[]): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.movebank.removeDevices(ids),
      () => this.movebank.removeForwardingFromDevices(ids),
    );
  }

  syncDevices(ids: number[]): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.movebank.syncDevices(ids),
      () => this.movebank.uploadAllDataForDevices(ids),
    );
  }
}
