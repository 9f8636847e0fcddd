/*
 * Fetches catalogue data by one of two ways: through the bridge of the surrounding app or through
 * the REST clients. Each method hands both ways to the road service, which picks the one to use,
 * so callers need not know where they run. Nothing is kept here; holding the answers is left to
 * the services that call it.
 */
import { inject, Injectable } from '@angular/core';
import { RoadService } from '#web/core/bridge/road.service';
import * as dsApi from '#web/rest/device-storage/ds-api';

/** Reads the device catalogue. */
@Injectable({ providedIn: 'root' })
export class DeviceStorageRestService {
  private readonly road = inject(RoadService);
  private readonly clients = inject(dsApi.All);

  getDeviceTypes() {
    // Both ways are passed as functions, so that neither request starts before the road is chosen.
    return this.road.call(
      (bridge) => bridge.parameter.getDeviceTypes(),
      () => this.clients.DeviceTypesCustomer.getDeviceTypes(),
    );
  }

  getParameters() {
    return this.road.call(
      (bridge) => bridge.parameter.getParameters(),
      () => this.clients.ParametersCustomer.getParameters(),
    );
  }

  getDeviceClasses() {
    return this.road.call(
      (bridge) => bridge.parameter.getDeviceClasses(),
      () => this.clients.DeviceClasses.getDeviceClasses(),
    );
  }

  getSubsystems() {
    return this.road.call(
      (bridge) => bridge.parameter.getSubsystems(),
      () => this.clients.Subsystems.getSubsystems(),
    );
  }

  getParameterCategories() {
    return this.road.call(
      (bridge) => bridge.parameter.getParameterCategories(),
      () => this.clients.ParametersCategories.getParameterCategories(),
    );
  }

  /**
   * Takes no id and asks for the versions as a whole; getFirmwareVersionByIds narrows the request.
   */
  getFirmwareVersion() {
    return this.road.call(
      (bridge) => bridge.parameter.getFirmwareVersions(),
      () => this.clients.FirmwareVersions.customerGetAll(),
    );
  }

  getFirmwareVersionByIds(ids: string[]) {
    return this.road.call(
      (bridge) => bridge.parameter.getFirmwareVersionsByIds(ids),
      () => this.clients.FirmwareVersions.customerGetByIds(ids),
    );
  }
}
