/*
 * Feeds the remote command editors with data taken from the connected devices. A view sets the
 * selected collar ids; the matching connections are derived from them and from the live device
 * list, and most of the streams are mapped from that one result. A change of selection or an
 * update of a device therefore reaches the editors the same way. The parameter catalogue comes
 * from the desktop provider and does not depend on the selection.
 */
import { computed, inject, Injectable, type Provider, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { catchError, map, type Observable, of } from 'rxjs';
import type { DeviceClassDto } from '#common/records/catalogue/device-type';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import {
  type RemoteCommandProvider,
  RemoteCommandProviderService,
} from '#web/remote-commands/command/remote-command-provider';
import { DeviceConnectionService } from '../page/device-connection.service';
import { parameterAvailability, scheduleAvailability } from './device-availability';

/** Answers the schedule and command editors from the connected devices in place of the cloud. */
@Injectable()
export class LocalRemoteCommandProviderService implements RemoteCommandProvider {
  private readonly road = inject(RoadService);
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly deviceConnections = inject(DeviceConnectionService).deviceConnections;

  /**
   * While this is undefined no device matches, so the derived streams carry empty results.
   */
  readonly selectedCollarIds = signal<number[] | undefined>(undefined);
  readonly isRemote = signal(false);

  readonly isAdmin = this.provider.isAdmin;
  readonly isDeviceDataLoading = computed(() => false);
  /**
   * Emits undefined once and completes, so a consumer that combines it with other streams is not
   * kept waiting.
   */
  readonly remoteDeviceCommands$ = of(undefined);

  readonly selectedCollarIds$ = toObservable(this.selectedCollarIds);
  /**
   * Has to stay above the streams below: select reads this field as soon as each of them is
   * initialised. A selected id whose device is not connected is simply absent.
   */
  readonly selectedConnections$ = toObservable(
    computed(() => this.deviceConnections().filter(({ deviceId }) => this.selectedCollarIds()?.includes(deviceId))),
  );

  readonly selectedCollars$ = this.select((connections) => connections.flatMap(({ device }) => device ?? []));
  /**
   * A drop-off has no separate record id here, so its deviceId fills both fields.
   */
  readonly selectedDropOffs$ = this.select((connections) =>
    connections
      .flatMap(({ terminal }) => terminal ?? [])
      .filter(({ type }) => type === 'dropOff')
      .map(({ deviceId }) => ({ id: deviceId, deviceId })),
  );
  /**
   * The result is keyed by deviceId, not by cameraId. Comparing with null lets a cameraId of 0
   * through, which a plain truth test would drop.
   */
  readonly cameraResponse$ = this.select((connections) =>
    Object.fromEntries(
      connections
        .filter(({ cameraId, camera }) => cameraId != null && camera)
        .map(({ deviceId, camera }) => [deviceId, camera]),
    ),
  );
  readonly remoteParameters$ = this.select((connections) =>
    parameterAvailability(connections, ({ writeableParameters }) => writeableParameters),
  );
  readonly remoteSchedules$ = this.select(scheduleAvailability);
  /**
   * A device without firmware details is still listed, with no features, so it can be told apart
   * from one that is not selected.
   */
  readonly availableDeviceFeatures$ = this.select((connections) =>
    connections.map(({ deviceId, firmwareVersion }) => ({
      idDevice: deviceId,
      features: firmwareVersion?.availableDeviceFeatures ?? [],
    })),
  );
  readonly deviceTypes$ = this.select((connections) =>
    firstOfEachId(connections.flatMap(({ deviceType }) => deviceType ?? [])),
  );
  readonly deviceClasses$ = this.select((connections) =>
    firstOfEachId(connections.map(({ deviceClass }) => deviceClass).filter(isCatalogueClass)),
  );

  readonly parameters$ = toObservable(computed(() => this.provider.parameters() ?? []));
  readonly parameterSubsystems$ = toObservable(computed(() => this.provider.parameterSubsystems() ?? []));
  readonly parameterCategories$ = toObservable(computed(() => this.provider.parameterCategories() ?? []));

  /** Never fails: the cloud has no say in what a connected device takes. */
  validateRemoteCommand(command: CustomerNewRemoteCommandDto): Observable<unknown> {
    // A failed check is turned into the value 0, and the error itself is not passed on.
    return this.road.shell.command.validateRemoteCommand(command).pipe(catchError(() => of(0)));
  }

  getCurrentAnimalNameOfCollarId(collarId: number): string {
    // Searches all connected devices, not just the selected ones. An empty reference falls back to
    // the id as well, because || is used where ?? would keep the empty string.
    const connection = this.deviceConnections().find(({ deviceId }) => deviceId === collarId);
    return connection?.device?.customerRefNo || String(collarId);
  }

  /**
   * The mapping runs separately for each subscriber, so the functions passed in should only
   * compute and change nothing outside themselves.
   */
  private select<Value>(derive: (connections: DeviceConnection[]) => Value): Observable<Value> {
    return this.selectedConnections$.pipe(map(derive));
  }
}

/** For the `providers` of a view whose editors work on connected devices. */
export function provideLocalRemoteCommands(): Provider {
  // The class is not provided in root, so each injector that lists this provider gets its own
  // instance with its own selection.
  return { provide: RemoteCommandProviderService, useClass: LocalRemoteCommandProviderService };
}

/**
 * Drops a missing class as well as one without an id, which leaves firstOfEachId with ids it can
 * compare. An id of 0 passes.
 */
function isCatalogueClass(deviceClass: DeviceConnection['deviceClass']): deviceClass is DeviceClassDto {
  return deviceClass?.id !== undefined;
}

function firstOfEachId<Value extends { id: unknown }>(values: Value[]): Value[] {
  // Keeps a value only where its index is the first one with that id. For ids 3, 5, 3 the first
  // matches are at 0, 1 and 0, so the third value is dropped and the order stays.
  return values.filter(({ id }, index) => values.findIndex((other) => other.id === id) === index);
}
