/*
 * Declares the injectable API classes for animals and for each kind of device, as tables of
 * endpoint descriptions that `apiClass` turns into methods. The device classes take their common
 * operations from `deviceOperations`, and collars and traps add `airtimeOperations` and a
 * registration call. The type given to `json`, `list` or `made` is what a caller receives, so it
 * has to match the service's answer.
 */
import { Injectable } from '@angular/core';
import type { EventDetailsDto } from '#common/records/events/any-event';
import type { AnimalDto } from '#common/records/items/animal';
import type { NewItemDto } from '#common/records/items/any-item';
import type { AnimalDashboardDto, CollarDashboardDto } from '#common/records/items/dashboard';
import type { CollarDto, DeviceDto, DropOffDto, TrapDto } from '#common/records/items/device';
import type { DownloadUrlDto, SharedMotionFileDto } from '#common/records/motion/motion-file';
import type {
  RemoteDeviceCommandsDto,
  RemoteParameterDto,
  RemoteSchedulesDto,
} from '#common/records/schedules/command';
import { json, list, made } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { get, post } from '../frame/operation';
import { body, flag, int32Path, query, textPath } from '../frame/parameters';
import { airtimeOperations, deviceOperations } from './item-operations';
import { webPackage } from './package';

/**
 * One description serves the three remote queries of `Collars`, so a change here alters all of
 * them.
 */
const deviceIds = query<readonly number[]>('deviceIds');

/**
 * Animals do not use `deviceOperations`, so there is no `getById` or `update` here. The
 * placeholder in a path and the name given to its path parameter must agree, as `animalId` does
 * below.
 */
@Injectable({ providedIn: 'root' })
export class Animals extends apiClass(webPackage, {
  getDataWithAggregatedInformation: get('/animals', [flag('withAdditionalFields')], list<AnimalDto>()),
  getAnimalDashboard: get('/animals/dashboard', [], list<AnimalDashboardDto>()),
  getEventDetails: get('/animals/{animalId}/event-details', [int32Path('animalId')], json<EventDetailsDto>()),
}) {}

/**
 * The spreads come first, so an operation written below them would replace a shared one of the
 * same name; at present no names collide. The update body is called `collarExtendedDto` here, in
 * place of the default `deviceDto`. The three remote queries take their device ids in the query,
 * whereas `getEventDetails` takes a single collar id in the path.
 */
@Injectable({ providedIn: 'root' })
export class Collars extends apiClass(webPackage, {
  ...deviceOperations<CollarDto>('/devices/collars', 'collarExtendedDto'),
  ...airtimeOperations('/devices/collars'),
  add: post('/devices/collars', [body<NewItemDto>('registerCollarDto')], made<CollarDto>()),
  getCollarDashboard: get('/devices/collars/dashboard', [], list<CollarDashboardDto>()),
  getEventDetails: get('/devices/collars/{collarId}/event-details', [int32Path('collarId')], json<EventDetailsDto>()),
  getRemoteDeviceCommandsByDeviceIds: get(
    '/devices/collars/get-remote-device-commands',
    [deviceIds],
    json<RemoteDeviceCommandsDto>(),
  ),
  getRemoteParametersByDeviceIds: get(
    '/devices/collars/get-remote-parameters',
    [deviceIds],
    list<RemoteParameterDto>('availableForDevices'),
  ),
  getRemoteSchedulesByDeviceIds: get('/devices/collars/get-remote-schedules', [deviceIds], json<RemoteSchedulesDto>()),
  getSharedMotionFiles: get('/devices/collars/shared-motion-files', [], list<SharedMotionFileDto>()),
  getSharedMotionFileDownloadUrl: get(
    '/devices/collars/shared-motion-files/{fileName}/download-url',
    [textPath('fileName')],
    json<DownloadUrlDto>(),
  ),
}) {}

/**
 * Registration takes the same `NewItemDto` as for collars but under another body name, and it
 * answers with a `TrapDto`.
 */
@Injectable({ providedIn: 'root' })
export class Traps extends apiClass(webPackage, {
  ...deviceOperations<TrapDto>('/devices/traps', 'trapExtendedDto'),
  ...airtimeOperations('/devices/traps'),
  add: post('/devices/traps', [body<NewItemDto>('registerTrapDto')], made<TrapDto>()),
}) {}

/**
 * There is nothing to add to the shared operations, so their table is passed on without a spread,
 * and the update body keeps the default name `deviceDto`.
 */
@Injectable({ providedIn: 'root' })
export class Cameras extends apiClass(webPackage, deviceOperations<DeviceDto>('/devices/cameras')) {}

@Injectable({ providedIn: 'root' })
export class ConfigurationDevices extends apiClass(
  webPackage,
  deviceOperations<DeviceDto>('/devices/configuration-devices'),
) {}

@Injectable({ providedIn: 'root' })
export class DataLoggers extends apiClass(webPackage, deviceOperations<DeviceDto>('/devices/data-loggers')) {}

/**
 * The second argument is needed because the update body has a name of its own here, unlike that of
 * the cameras or data loggers.
 */
@Injectable({ providedIn: 'root' })
export class DropOffs extends apiClass(
  webPackage,
  deviceOperations<DropOffDto>('/devices/drop-offs', 'dropOffExtendedDto'),
) {}

@Injectable({ providedIn: 'root' })
export class ExternalSensors extends apiClass(webPackage, deviceOperations<DeviceDto>('/devices/external-sensors')) {}

@Injectable({ providedIn: 'root' })
export class KX9Sensors extends apiClass(webPackage, deviceOperations<DeviceDto>('/devices/kx9-sensors')) {}
